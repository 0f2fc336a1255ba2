#include "platform/http/client.h"

#include "platform/underway.h"
#include "platform/world.h"
#include "platform/http/worker.h"

namespace http {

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
    transfers_[++lastNumber_] = transfer;
    worker_->Add(lastNumber_, std::move(request), transfer->line_);
    return transfer;
}

void Client::Finish(uint64_t number, Reply reply)
{
    const auto transfer = transfers_.extract(number).mapped();
    transfer->reply_ = std::move(reply);
    transfer->isDone_ = true;
    transfer->mark_ = nullptr;
    if (const auto done = std::exchange(transfer->done_, nullptr); done && !transfer->line_->isCancelled)
        done(transfer->reply_);
}

}
