#include "platform/http/server.h"

#include "platform/http/porter.h"
#include "platform/store/folder.h"
#include "platform/tcp/tcp.h"
#include "platform/turns.h"
#include "platform/values/utf8.h"

#include <boost/asio.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

#include <linux/sockios.h>
#include <sys/ioctl.h>

#include <deque>
#include <fstream>
#include <limits>
#include <unordered_map>

namespace http {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;

namespace {

constexpr size_t longestBody = 8 << 10, longestPart = 16 << 10; // thousands may leave theirs unfinished

/// Whether a page of another site asks, or a page that has given its own name this machine's address.
bool IsFromElsewhere(const beast::http::fields& headers)
{
    const std::string_view host = headers[beast::http::field::host], origin = headers[beast::http::field::origin],
                           site = headers["Sec-Fetch-Site"];
    const std::string_view name = host.substr(0, host.rfind(':'));
    const bool isHere = name.empty() || name == "127.0.0.1" || name == "localhost";
    return !isHere || !(site.empty() || site == "none" || site == "same-origin")
        || !(origin.empty() || origin == fmt::format("http://{}", host));
}

bool IsText(const Query& query)
{
    return values::IsText(query.path) && values::IsText(query.body)
        && std::ranges::all_of(query.values, [](const auto& value) { return values::IsText(value.first) && values::IsText(value.second); });
}

}

struct Server::Gate {
    explicit Gate(asio::io_context& context)
        : acceptor(context)
        , pause(context)
        , next(context)
        , isOpen(context.get_executor())
    {
    }
    tcp::acceptor acceptor;
    std::unique_ptr<Porter> porter; // of the acceptor
    asio::steady_timer pause, next; // until others are let in, and until those who are held have their answers
    std::chrono::steady_clock::time_point mayComeAt {}; // see LetIn
    asio::executor_work_guard<asio::io_context::executor_type> isOpen; // requests may come as long as there is a server
    using Held = std::deque<std::pair<std::shared_ptr<Line>, std::function<void()>>>;
    Held held; // see Hold
    std::unordered_map<uint32_t, size_t> heldOf; // how many of these come from each host
    Held::iterator LatestHeld();
    std::vector<std::pair<std::shared_ptr<Line>, std::chrono::steady_clock::time_point>> answered; // of these, and when
    std::deque<std::shared_ptr<Line>> late; // who hadn't taken all of their answers after a while, the latest first
    bool isForLatest = false;
    std::deque<std::weak_ptr<Line>> lines; // the oldest first
    size_t steps = 0; // how often somebody has come or asked since the last look at all
    const std::shared_ptr<bool> loading = std::make_shared<bool>(); // shared by those who load something long
    const size_t most = ::tcp::MostOfAKind(4000);
};

/// One connection with one request; it keeps itself alive while it has something to do.
class Server::Line : public std::enable_shared_from_this<Line> {
public:
    Line(tcp::socket socket, Server& server)
        : socket_(std::move(socket))
        , timer_(socket_.get_executor())
        , server_(server)
        , serverLives_(server.lives_)
    {
        boost::system::error_code isGone;
        if (const tcp::endpoint place = socket_.remote_endpoint(isGone); !isGone)
            host = place.address().to_v4().to_uint();
    }

    uint32_t host = 0; // the client's address, or that of a tunnel
    std::string payer; // known when the request has come
    bool isNext = false; // was held, and has been chosen
    bool isAnswered = false;
    std::chrono::steady_clock::time_point taken = std::chrono::steady_clock::now(); // when the client last took something

    /// Whether a stranger has asked, and needn't wait among those who download something long.
    bool IsForShortAnswer() const { return !payer.empty() && Budget::AreStrangers(payer) && payer != Budget::downloads; }
    /// Whether the answer is hardly longer than what the connection takes anyway. It needn't wait until the line has room for long ones.
    bool IsForShortestAnswer() const { return payer == Budget::webStrangers || payer == Budget::webAccounts; }
    bool IsOpen() const { return socket_.is_open(); }
    /// How many bytes of what was held before are on their way to the client, or soon will be. What was sent before a cut is so, too.
    size_t UnderWay()
    {
        if (!IsOpen())
            return isCut_ ? firstPart : 0;
        return isAnswered || payer == Budget::downloads ? size_t(Unread()) : firstUnread;
    }
    /// How much of its answer a client may still let come, at any moment.
    size_t Untaken() { return IsOpen() ? size_t(Unread()) : 0; }
    /// Does it when it is the turn of whoever has asked, unless the connection has ended by then.
    void InTurn(std::function<void()> work);
    /// Whether the client has everything that was sent. Then it doesn't need the connection any more.
    bool HasItsAnswer() { return isAnswered && Unread() <= 1; } // the end counts, too
    void End()
    {
        boost::system::error_code ignored;
        socket_.close(ignored);
        timer_.cancel(); // which would keep this one, and its file
        loading_.reset();
    }
    /// The system drops what the client hasn't read.
    void Cut()
    {
        boost::system::error_code ignored;
        socket_.set_option(asio::socket_base::linger(true, 0), ignored);
        isCut_ = true;
        End();
    }

    /// Whoever sends nothing is cut off.
    void Read()
    {
        LetWait(firstUnread);
        parser_.body_limit(longestBody);
        CutAfter(std::chrono::seconds(30));
        beast::http::async_read(socket_, buffer_, parser_, [self = shared_from_this()](boost::system::error_code error, size_t) {
            self->timer_.cancel();
            if (!error && !self->serverLives_.expired())
                self->Reply();
        });
    }

private:
    int Unread()
    {
        int unread = 0;
        return ioctl(socket_.native_handle(), SIOCOUTQ, &unread) == 0 ? unread : std::numeric_limits<int>::max();
    }
    /// So much of what is sent may wait until the client reads it. Some ask for thousands of files and read nothing: what they are sent in
    /// vain takes time that others wait for.
    static constexpr size_t firstUnread = 32 << 10, mostUnread = 128 << 10, firstPart = 8 << 10;
    /// What is under way to all who load something long waits at the beginning of the host's line, and all others behind it. So each has
    /// less under way when there are many.
    size_t MostUnderWay()
    {
        constexpr size_t all = 384 << 10, least = 2 << 10;
        loading_ = server_.gate_->loading;
        return std::max(least, all / size_t(loading_.use_count() - 1));
    }
    void LetWait(size_t bytes)
    {
        boost::system::error_code ignored;
        socket_.set_option(asio::socket_base::send_buffer_size(int(bytes)), ignored);
    }
    /// Unless the timer is cancelled before.
    void CutAfter(std::chrono::seconds patience)
    {
        timer_.expires_after(patience);
        timer_.async_wait([self = shared_from_this()](boost::system::error_code stopped) {
            if (!stopped)
                self->Cut();
        });
    }
    void Reply();
    void Reply(const Query& query, Fault fault);
    Answer AnswerOf(const Query& query, Fault fault) const;
    void Damage(Answer& answer, Fault fault) const;
    std::string Written(const Answer& answer, std::string_view more) const;
    bool CutToRange(Answer& answer, std::string& more);
    void Send(Fault fault);
    void SendOn();
    void SendSlowly(size_t from);
    void Close();

    tcp::socket socket_;
    asio::steady_timer timer_;
    beast::flat_buffer buffer_ { longestPart }; // the parser itself would wait for the end of a line of any length
    beast::http::request_parser<beast::http::string_body> parser_;
    std::string reply_;
    std::ifstream file_;
    size_t left_ = 0; // of the file, to be sent
    bool isCut_ = false;
    std::shared_ptr<bool> loading_; // see Gate
    Server& server_;
    std::weak_ptr<bool> serverLives_;
};

void Server::Line::Reply()
{
    const auto& request = parser_.get();
    const std::string target(request.target());
    const size_t mark = target.find('?');
    const Query query { Decode(target.substr(0, mark)), mark == target.npos ? Values() : ReadValues(target.substr(mark + 1)),
        request.body(), ReadCookies(request[beast::http::field::cookie]) };
    const Fault fault = server_.FaultOf(query.path);
    if (fault == Fault::Silent) {
        ++server_.silenced;
        // Held until the client gives up.
        return socket_.async_wait(tcp::socket::wait_read, [self = shared_from_this()](boost::system::error_code) {
            if (!self->serverLives_.expired())
                --self->server_.silenced;
        });
    }
    if (!server_.payer)
        return Reply(query, fault);
    payer = server_.payer(query);
    server_.MakeRoom();
    const auto reply = [this, query, fault] { Reply(query, fault); };
    IsForShortAnswer() && !IsForShortestAnswer() ? server_.Hold(shared_from_this(), reply) : InTurn(reply);
}

void Server::Line::InTurn(std::function<void()> work)
{
    if (serverLives_.expired())
        return;
    const auto isGone = [self = shared_from_this()] { return self->serverLives_.expired() || !self->socket_.is_open(); };
    const auto unlessGone = [isGone, work = std::move(work)] {
        if (!isGone())
            work();
    };
    server_.turns ? server_.turns->Add(payer, unlessGone, isGone, IsForShortestAnswer() ? std::string_view() : Turns::loading)
                  : unlessGone();
}

void Server::Line::Reply(const Query& query, Fault fault)
{
    Answer answer = AnswerOf(query, fault);
    Damage(answer, fault);
    std::string more;
    if (!CutToRange(answer, more))
        answer = { 416, "" };
    reply_ = Written(answer, more);
    if (fault == Fault::Broken)
        reply_.resize(reply_.size() - (answer.body.size() + 1) / 2);
    Send(fault);
}

Answer Server::Line::AnswerOf(const Query& query, Fault fault) const
{
    if (fault == Fault::Missing)
        return { 404, "" };
    if (fault == Fault::Failing)
        return { 503, "" };
    if (IsFromElsewhere(parser_.get()))
        return { 403, "" };
    if (!IsText(query))
        return { 400, "" };
    try {
        return server_.handler_(query);
    } catch (const std::exception& error) {
        return { 500, error.what(), "text/plain" };
    }
}

void Server::Line::Damage(Answer& answer, Fault fault) const
{
    if (fault != Fault::None && !answer.file.empty())
        answer.body = store::ReadAll(std::exchange(answer.file, {}));
    if (fault == Fault::Damaged && !answer.body.empty())
        answer.body[answer.body.size() / 2] ^= 1;
}

/// Only "bytes=FROM-TO" and "bytes=FROM-"; other wishes get everything. False when FROM lies behind the end.
bool Server::Line::CutToRange(Answer& answer, std::string& more)
{
    if (!answer.file.empty()) {
        file_.open(answer.file, std::ios::binary);
        left_ = std::filesystem::file_size(answer.file);
    }
    const std::string range(parser_.get()[beast::http::field::range]);
    const size_t size = file_.is_open() ? left_ : answer.body.size();
    size_t from = 0, to = size - 1;
    if (answer.status != 200 || std::sscanf(range.c_str(), "bytes=%zu-%zu", &from, &to) < 1)
        return true;
    if (from >= size) {
        more = fmt::format("Content-Range: bytes */{}\r\n", size);
        left_ = 0;
        return false;
    }
    to = std::max(from, std::min(to, size - 1));
    more = fmt::format("Content-Range: bytes {}-{}/{}\r\n", from, to, size);
    answer.status = 206;
    if (file_.is_open()) {
        file_.seekg(std::streamoff(from));
        left_ = to - from + 1;
    } else {
        answer.body = answer.body.substr(from, to - from + 1);
    }
    return true;
}

std::string Server::Line::Written(const Answer& answer, std::string_view more) const
{
    const auto reason = beast::http::obsolete_reason(static_cast<beast::http::status>(answer.status));
    std::string headers(more);
    for (const auto& [name, value] : answer.cookies)
        headers += fmt::format("Set-Cookie: {}={}; HttpOnly; SameSite=Strict\r\n", name, value);
    return fmt::format("HTTP/1.1 {} {}\r\nContent-Type: {}\r\nContent-Length: {}\r\nAccept-Ranges: bytes\r\n{}Connection: close\r\n\r\n{}",
        answer.status, std::string_view(reason.data(), reason.size()), answer.type, answer.body.size() + left_, headers, answer.body);
}

/// Files go one part after another, so that those who read slowly don't fill the memory. The rest of long ones has a queue of its own:
/// somebody may ask for thousands, while a new device needs a few short ones to begin.
void Server::Line::Send(Fault fault)
{
    if (fault == Fault::Slow)
        return SendSlowly(0);
    constexpr size_t shortOnes = 32 << 10, longest = 64 << 10;
    const size_t most = server_.turns ? server_.turns->MostLoaded() : longest, underWay = IsForShortAnswer() ? longest : MostUnderWay();
    const size_t part = payer == Budget::downloads ? std::min(most, underWay) : most; // each one counts as a request of an account
    const size_t before = reply_.size(), size = std::min(left_, before == 0 ? part : left_ > shortOnes ? firstPart : shortOnes);
    reply_.resize(before + size);
    if (size > 0 && !file_.read(&reply_[before], std::streamsize(size)))
        return Cut(); // somebody has changed it
    left_ -= size;
    if (server_.turns)
        server_.turns->Loads(reply_.size());
    CutAfter(std::chrono::minutes(2)); // who doesn't read would keep the reply in memory for ever
    // What has gone to the system can't wait for those who play.
    const size_t unread = std::min(underWay, most < longest ? firstUnread : mostUnread);
    asio::async_write(socket_, asio::buffer(reply_), [self = shared_from_this(), unread](boost::system::error_code error, size_t) {
        self->timer_.cancel();
        self->taken = std::chrono::steady_clock::now();
        if (error)
            return self->End();
        if (self->left_ == 0)
            return self->Close();
        if (!self->IsForShortAnswer())
            self->LetWait(unread); // since the client reads
        self->reply_.clear();
        if (self->IsForShortAnswer() && !self->serverLives_.expired()) {
            self->payer = Budget::downloads;
            self->server_.MakeRoom();
        }
        self->SendOn();
    });
}

/// The system would take more than may wait there. Somebody may ask for hundreds of files and read nothing: these don't count among those
/// who load something.
void Server::Line::SendOn()
{
    timer_.expires_after(std::chrono::milliseconds(300));
    timer_.async_wait([self = shared_from_this()](boost::system::error_code stopped) {
        if (stopped)
            return;
        self->loading_.reset();
        self->CutAfter(std::chrono::minutes(2));
    });
    socket_.async_wait(tcp::socket::wait_write, [self = shared_from_this()](boost::system::error_code error) {
        self->timer_.cancel();
        if (error)
            return self->End();
        const auto sendOn = [line = self.get()] { line->Send(Fault::None); };
        if (self->payer != Budget::downloads)
            self->InTurn(sendOn);
        else if (!self->serverLives_.expired())
            self->server_.Hold(self, sendOn);
    });
}

/// Whoever doesn't read an answer would leave it to the system, for thousands of them. So the connection stays until the client has it.
void Server::Line::Close()
{
    isAnswered = true;
    loading_.reset();
    file_.close();
    buffer_.clear();
    for (std::string* text : { &reply_, &parser_.get().body() }) // which thousands may leave here
        std::string().swap(*text);
    buffer_.shrink_to_fit();
    boost::system::error_code ignored;
    socket_.shutdown(tcp::socket::shutdown_send, ignored);
    CutAfter(std::chrono::minutes(2));
    socket_.async_wait(tcp::socket::wait_read, [self = shared_from_this()](boost::system::error_code) {
        std::array<char, 100> more;
        boost::system::error_code error;
        self->socket_.read_some(asio::buffer(more), error);
        const bool isGone = error && error != asio::error::eof; // with what it hasn't read
        if (isGone || self->HasItsAnswer())
            self->End();
    });
}

void Server::Line::SendSlowly(size_t from)
{
    const size_t size = std::min(reply_.size() - from, reply_.size() / 10 + 1);
    asio::async_write(socket_, asio::buffer(reply_.data() + from, size),
        [self = shared_from_this(), to = from + size](boost::system::error_code error, size_t) {
            if (error || to == self->reply_.size())
                return self->Close();
            self->timer_.expires_after(std::chrono::milliseconds(50));
            self->timer_.async_wait([self, to](boost::system::error_code stopped) {
                if (!stopped)
                    self->SendSlowly(to);
            });
        });
}

Server::Server(asio::io_context& context, Handler handler, uint16_t port)
    : handler_(std::move(handler))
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
    gate_->porter = std::make_unique<Porter>(gate_->acceptor.native_handle(), [this, &context, lives = std::weak_ptr(lives_)] {
        asio::post(context, [this, lives] {
            if (!lives.expired())
                LetIn();
        });
    });
}

Server::~Server() = default;

uint16_t Server::Port() const { return gate_->acceptor.local_endpoint().port(); }

std::string Server::Address() const { return fmt::format("http://127.0.0.1:{}", Port()); }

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
