#include "platform/http/server.h"

#include "platform/http/line.h"

// Who comes in, whose answer is next, and who has to make room.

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

/// Requests wait for their turn, but to read and to close a connection takes some of this thread's time, too. So only so many come in that
/// others have half of it. All who wait come at once, or somebody in a crowd would wait for an answer to each of the others.
void Server::LetIn()
{
    constexpr auto forEach = std::chrono::microseconds(250);
    const auto now = std::chrono::steady_clock::now();
    if (now < gate_->mayComeAt) {
        gate_->pause.expires_at(gate_->mayComeAt);
        return gate_->pause.async_wait([this, lives = std::weak_ptr(lives_)](boost::system::error_code stopped) {
            if (!stopped && !lives.expired())
                LetIn();
        });
    }
    const std::vector<int> sockets = gate_->porter->Take();
    gate_->mayComeAt = now + forEach * sockets.size();
    for (const int socket : sockets)
        Take(tcp::socket(gate_->acceptor.get_executor(), tcp::v4(), socket));
}

/// Strangers may ask for thousands of lists and packs a second. What is under way to them waits at the beginning of the host's line, and
/// all others behind it. So the next one is answered when others have most of theirs.
void Server::Hold(std::shared_ptr<Line> line, std::function<void()> reply)
{
    ++gate_->heldOf[line->host];
    gate_->held.emplace_back(std::move(line), std::move(reply));
    if (gate_->held.size() == 1)
        AnswerHeld();
}

void Server::AnswerHeld()
{
    constexpr size_t most = 256 << 10;
    constexpr auto pause = std::chrono::milliseconds(5), longest = std::chrono::milliseconds(300); // some don't take their answer
    const auto now = std::chrono::steady_clock::now();
    size_t bytes = 0;
    std::erase_if(gate_->answered, [&](const auto& each) {
        const size_t underWay = now < each.second + longest ? each.first->UnderWay() : 0;
        bytes += underWay;
        if (underWay == 0 && each.first->Untaken() > 0)
            gate_->late.push_front(each.first);
        return underWay == 0;
    });
    CutLate();
    auto& held = gate_->held;
    while (!held.empty() && (bytes < most || !held.front().first->IsOpen())) {
        // Whoever has waited the longest is about to be cut off. So every other time it is one of the latest.
        const bool isForLatest = held.front().first->IsOpen() && std::exchange(gate_->isForLatest, !gate_->isForLatest);
        const auto next = isForLatest ? gate_->LatestHeld() : held.begin();
        const auto [line, reply] = std::move(*next);
        held.erase(next);
        if (--gate_->heldOf[line->host] == 0)
            gate_->heldOf.erase(line->host);
        if (!line->IsOpen())
            continue;
        line->isNext = true;
        // Whoever loads something long comes here for each part, and on a slow line never has all of it. That one counts once all the same.
        std::erase_if(gate_->answered, [&line](const auto& each) { return each.first == line; });
        std::erase(gate_->late, line);
        gate_->answered.emplace_back(line, now);
        line->InTurn(reply);
        bytes += line->UnderWay();
    }
    if (held.empty())
        return;
    gate_->next.expires_after(pause);
    gate_->next.async_wait([this, lives = std::weak_ptr(lives_)](boost::system::error_code error) {
        if (!error && !lives.expired())
            AnswerHeld();
    });
}

/// Returns the latest one of the host from which the fewest wait. Somebody who asks for thousands has some addresses.
Server::Gate::Held::iterator Server::Gate::LatestHeld()
{
    const auto latest = std::min_element(held.rbegin(), held.rend(),
        [this](const auto& one, const auto& other) { return heldOf[one.first->host] < heldOf[other.first->host]; });
    return std::next(latest).base();
}

/// Somebody may ask for thousands of lists, take none of them, and then all at once, which would fill the host's line for many seconds.
void Server::CutLate()
{
    constexpr size_t most = 2 << 20;
    size_t bytes = 0;
    std::erase_if(gate_->late, [&](const auto& line) {
        const size_t untaken = line->Untaken();
        bytes += untaken;
        if (untaken > 0 && bytes > most)
            line->Cut();
        return untaken == 0 || bytes > most;
    });
}

template <class Socket>
void Server::Take(Socket socket)
{
    const auto line = std::make_shared<Line>(std::move(socket), *this);
    line->Read();
    gate_->lines.push_back(line);
    MakeRoom();
}

/// Clients have a few connections for a moment each. Somebody may come thousands of times a second, and hold them all. So those end that
/// have their answer, and of each kind that has too many, the oldest. Short answers need a moment to reach somebody far off: so there is
/// more room for these, and for those who haven't asked yet. Somebody may have hundreds of accounts, and read nothing of long answers,
/// which the system would keep for each: so whoever has taken nothing for the longest time goes, too.
void Server::MakeRoom() const
{
    constexpr size_t fewest = 100, part = 4;
    if (++gate_->steps < std::max(fewest, gate_->lines.size() / part))
        return; // looking at all would take longer than anything else that somebody causes by connecting
    gate_->steps = 0;
    std::map<std::pair<std::string, bool>, size_t> counts; // by payer, or short ones together, and whether they are answered
    std::deque<std::weak_ptr<Line>> left;
    std::vector<std::shared_ptr<Line>> ofAccounts;
    for (size_t i = gate_->lines.size(); i-- > 0;) { // the latest first
        const auto line = gate_->lines[i].lock();
        if (!line)
            continue;
        const bool isShort = line->payer.empty() || ((line->isNext || line->isAnswered) && line->IsForShortAnswer());
        if (line->HasItsAnswer()) {
            line->End();
            continue;
        }
        if (++counts[{ isShort ? std::string() : line->payer, line->isAnswered }]
            > (isShort ? gate_->most : Budget::MostConnections(line->payer))) {
            line->Cut();
            continue;
        }
        left.push_front(line);
        if (!Budget::AreStrangers(line->payer))
            ofAccounts.push_back(line);
    }
    gate_->lines = std::move(left);
    std::ranges::sort(ofAccounts, std::greater(), &Line::taken);
    for (size_t i = mostOfAccounts; i < ofAccounts.size(); ++i)
        ofAccounts[i]->Cut();
}

Fault Server::FaultOf(const std::string& path) const
{
    Fault fault = Fault::None;
    for (const auto& [start, wanted] : faults) // sorted, so a longer one comes later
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
        constexpr int mostFolders = 20; // somebody may send hundreds, which take long to look through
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
