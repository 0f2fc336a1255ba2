#include "platform/http/client.h"

#include "platform/store/credentials.h"
#include "platform/underway.h"
#include "platform/world.h"
#include "platform/http/worker.h"

#include <algorithm>
#include <ranges>

namespace http {

namespace {

std::string KeyOf(const std::string& host) { return "cookies of " + host; }

bool IsPlain(std::string_view text)
{
    return std::ranges::all_of(text, [](unsigned char letter) { return letter >= ' ' && letter != 0x7f; });
}

/// Returns the newest cookies that fit into a request. Cookies with control characters are left out: servers refuse these, and long headers
/// too, so one bad cookie would lock this device out for good.
Values Sendable(const Values& cookies)
{
    constexpr size_t most = 4 << 10;
    Values sendable;
    size_t length = 0;
    for (const auto& cookie : cookies | std::views::reverse) {
        const size_t own = cookie.first.size() + cookie.second.size() + 3; // with "=" and "; "
        if (length + own > most || !IsPlain(cookie.first) || !IsPlain(cookie.second))
            continue;
        length += own;
        sendable.insert(sendable.begin(), cookie);
    }
    return sendable;
}

}

Client::Client(World& world)
    : world_(world)
    , worker_(std::make_unique<Worker>(
          [this](uint64_t number, Reply reply) { world_.inbox.Put([this, number, reply = std::move(reply)] { Finish(number, reply); }); }))
{
}

Client::~Client() = default;

std::shared_ptr<Transfer> Client::Send(Request request, Object& owner, std::function<void(const Reply&)> done)
{
    auto transfer = Send(std::move(request));
    transfer->done_ = [owner = Ref<Object>(owner), done = std::move(done)](const Reply& reply) {
        if (owner)
            Guard(owner.Get(), "answer to an HTTP request", [&] { done(reply); });
    };
    return transfer;
}

std::shared_ptr<Transfer> Client::Send(Request request)
{
    auto transfer = std::make_shared<Transfer>();
    transfer->mark_ = world_.Get<Underway>().Mark();
    transfer->host_ = HostOf(request.address);
    if (const Values cookies = Sendable(ReadCookies(world_.Get<store::Credentials>().Get(KeyOf(transfer->host_)))); !cookies.empty())
        request.headers.push_back("Cookie: " + WriteCookies(cookies));
    transfers_[++lastNumber_] = transfer;
    worker_->Add(lastNumber_, std::move(request), transfer->line_);
    return transfer;
}

/// Stores the reply to a request and its cookies, and calls the callback.
void Client::Finish(uint64_t number, Reply reply)
{
    const auto transfer = transfers_.extract(number).mapped();
    transfer->reply_ = std::move(reply);
    if (!transfer->reply_.cookies.empty())
        Keep(transfer->host_, transfer->reply_.cookies);
    transfer->isDone_ = true;
    transfer->mark_ = nullptr;
    if (const auto done = std::exchange(transfer->done_, nullptr); done && !transfer->line_->isCancelled)
        done(transfer->reply_);
}

/// Stores the cookies that a server has sent.
void Client::Keep(const std::string& host, const Values& cookies) const
{
    auto& secrets = world_.Get<store::Credentials>();
    Values kept = ReadCookies(secrets.Get(KeyOf(host)));
    for (const auto& cookie : cookies) {
        std::erase_if(kept, [&](const auto& earlier) { return earlier.first == cookie.first; });
        kept.push_back(cookie);
    }
    secrets.Set(KeyOf(host), WriteCookies(Sendable(kept)));
}

}
