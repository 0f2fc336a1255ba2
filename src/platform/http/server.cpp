#include "platform/http/server.h"

#include "platform/budget.h"
#include "platform/http/line.h"

#include <fmt/format.h>

#include <ranges>

// Accepting requests, and closing connections when there are too many.

namespace http {

Server::Server(asio::io_context& context, Handler handler, uint16_t port, Key key)
    : handler_(std::move(handler))
    , folder_(key.folder.empty() ? "" : "/" + key.folder)
    , gate_(std::make_unique<Gate>(context))
{
    const tcp::endpoint place(asio::ip::address_v4::loopback(), port);
    try {
        gate_->acceptor.open(place.protocol());
        gate_->acceptor.set_option(tcp::acceptor::reuse_address(true));
        gate_->acceptor.bind(place);
        ::tcp::LimitWaste(gate_->acceptor.native_handle());
        gate_->acceptor.listen();
        gate_->acceptor.non_blocking(true);
    } catch (const boost::system::system_error& error) {
        throw std::runtime_error(fmt::format("port {} cannot be used: {}", port, error.code().message()));
    }
    const auto hasCome = [this, &context, lives = std::weak_ptr(lives_)] {
        asio::post(context, [this, lives] {
            if (!lives.expired())
                LetIn();
        });
    };
    gate_->porter = std::make_unique<Porter>(gate_->acceptor.native_handle(), folder_ + "/", key.refusal, hasCome);
}

Server::~Server() = default;

uint16_t Server::Port() const { return gate_->acceptor.local_endpoint().port(); }

std::string Server::Address() const { return fmt::format("http://127.0.0.1:{}{}", Port(), folder_); }

/// Accepts the requests that wait at the porter. Reading and closing connections takes time of this thread, so after each batch it pauses
/// long enough to leave half of that time to other work. It takes all waiting requests at once, so that nobody in a crowd has to wait for
/// the answers to all others.
void Server::LetIn()
{
    constexpr auto pauseForEach = std::chrono::microseconds(250);
    const auto now = std::chrono::steady_clock::now();
    if (now < gate_->mayComeAt) {
        gate_->pause.expires_at(gate_->mayComeAt);
        return gate_->pause.async_wait([this, lives = std::weak_ptr(lives_)](boost::system::error_code stopped) {
            if (!stopped && !lives.expired())
                LetIn();
        });
    }
    const std::vector<int> sockets = gate_->porter->Take();
    gate_->mayComeAt = now + pauseForEach * sockets.size();
    for (const int socket : sockets)
        Take(tcp::socket(gate_->acceptor.get_executor(), tcp::v4(), socket));
}

/// Begins to read the request of a new connection.
template <class Socket>
void Server::Take(Socket socket)
{
    const auto line = std::make_shared<Line>(std::move(socket), *this);
    line->Read();
    gate_->lines.push_back(line);
    MakeRoom();
}

/// Closes connections that aren't needed. Normal clients have a few connections for a moment, but an attacker may open thousands and keep
/// them. So this ends connections whose client has its answer, and the oldest ones of each account that has too many. Strangers may have
/// more answered connections, because the answers need a while to reach distant clients.
void Server::MakeRoom() const
{
    constexpr size_t fewest = 100, part = 4;
    if (++gate_->steps < std::max(fewest, gate_->lines.size() / part))
        return; // not each time, because looking through all connections takes long
    gate_->steps = 0;
    std::map<std::pair<std::string, bool>, size_t> counts; // connections by account and by whether they are answered
    std::deque<std::weak_ptr<Line>> left;
    for (const auto& each : gate_->lines | std::views::reverse) { // from the latest to the oldest
        const auto line = each.lock();
        if (!line)
            continue;
        const bool isForStranger = line->payer == Budget::strangers;
        if (line->HasItsAnswer())
            line->End();
        else if (++counts[{ line->payer, line->isAnswered }]
            > (isForStranger && line->isAnswered ? gate_->mostAnswered : Budget::MostConnections(line->payer)))
            line->Cut();
        else
            left.push_front(line);
    }
    gate_->lines = std::move(left);
}

/// Returns the fault that is simulated for this path.
Fault Server::FaultOf(const std::string& path) const
{
    Fault fault = Fault::None;
    for (const auto& [start, wanted] : faults) // sorted by prefix, so the longest matching one comes last
        if (path.starts_with(start))
            fault = wanted;
    return fault;
}

std::string Query::operator[](std::string_view name) const
{
    for (const auto& [key, value] : values)
        if (key == name)
            return value;
    return "";
}

Server::Handler FilesOf(std::filesystem::path folder)
{
    return [folder = std::move(folder)](const Query& query) -> Answer {
        constexpr size_t longest = 500;
        constexpr int mostFolders = 20; // paths with hundreds of folders would take long to resolve
        if (query.path.size() > longest || std::ranges::count(query.path, '/') > mostFolders)
            return { 404, "" };
        const auto wanted = std::filesystem::path(query.path).relative_path().lexically_normal();
        std::error_code none;
        if (wanted.empty() || *wanted.begin() == ".." || !std::filesystem::is_regular_file(folder / wanted, none))
            return { 404, "" };
        return { .type = "application/octet-stream", .file = folder / wanted };
    };
}

}
