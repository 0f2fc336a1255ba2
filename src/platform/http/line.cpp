#include "platform/http/line.h"

#include "platform/store/folder.h"
#include "platform/values/utf8.h"

#include <fmt/format.h>

// One connection of the server: reading its request, and sending the answer.

namespace http {

namespace {

/// Returns whether a web page of another site has sent this request. The site's host name may even resolve to this machine (DNS rebinding).
bool IsFromElsewhere(const beast::http::fields& headers)
{
    const std::string_view host = headers[beast::http::field::host], origin = headers[beast::http::field::origin],
                           site = headers["Sec-Fetch-Site"];
    const std::string_view name = host.substr(0, host.rfind(':'));
    const bool isHere = name.empty() || name == "127.0.0.1" || name == "localhost";
    return !isHere || !(site.empty() || site == "none" || site == "same-origin")
        || !(origin.empty() || origin == fmt::format("http://{}", host));
}

/// Returns whether all texts of the request are well-formed and free of control characters.
bool IsText(const Query& query)
{
    return values::IsText(query.path) && values::IsText(query.body)
        && std::ranges::all_of(query.values, [](const auto& value) { return values::IsText(value.first) && values::IsText(value.second); });
}

}

/// Called when the request has arrived: parses it, and queues its answer until it is this client's turn.
void Server::Line::Reply()
{
    const auto& request = parser_.get();
    const std::string target(request.target().substr(std::min(server_.folder_.size(), request.target().size())));
    const size_t mark = target.find('?');
    const Query query { Decode(target.substr(0, mark)), mark == target.npos ? Values() : ReadValues(target.substr(mark + 1)),
        request.body(), ReadCookies(request[beast::http::field::cookie]) };
    const Fault fault = server_.FaultOf(query.path);
    if (fault == Fault::Silent) {
        ++server_.silenced;
        // For this simulated fault, the request isn't answered. The wait ends when the client closes the connection.
        return socket_.async_wait(tcp::socket::wait_read, [self = shared_from_this()](boost::system::error_code) {
            if (!self->serverLives_.expired())
                --self->server_.silenced;
        });
    }
    if (server_.payer)
        payer = server_.payer(query); // the account that the request is from
    server_.MakeRoom();
    InTurn(server_.turns, [this, query, fault] { Reply(query, fault); });
}

/// Queues `work` until it is this client's turn. It is dropped if the connection has ended by then.
void Server::Line::InTurn(Turns* turns, std::function<void()> work)
{
    const auto unlessGone = [self = shared_from_this(), work = std::move(work)] {
        if (self->serverLives_.expired() || !self->socket_.is_open())
            return false;
        work();
        return true;
    };
    if (turns)
        turns->Add(payer, unlessGone);
    else
        unlessGone();
}

/// Sends the answer to a request. `fault` is a fault of the server that is simulated.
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

/// Inverts one bit of the answer if this fault is simulated. Faulty answers never come from a file, so a file is read first.
void Server::Line::Damage(Answer& answer, Fault fault) const
{
    if (fault != Fault::None && !answer.file.empty())
        answer.body = store::ReadAll(std::exchange(answer.file, {}));
    if (fault == Fault::Damaged && !answer.body.empty())
        answer.body[answer.body.size() / 2] ^= 1;
}

/// Applies the Range header, "bytes=FROM-TO" or "bytes=FROM-"; other forms are ignored. Returns false if FROM lies beyond the end. `more`
/// receives the header that describes the range.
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

/// Returns the answer as HTTP text: status, headers and body. `more` contains further headers.
std::string Server::Line::Written(const Answer& answer, std::string_view more) const
{
    const auto reason = beast::http::obsolete_reason(static_cast<beast::http::status>(answer.status));
    std::string headers(more);
    for (const auto& [name, value] : answer.cookies)
        headers += fmt::format("Set-Cookie: {}={}; HttpOnly; SameSite=Strict\r\n", name, value);
    return fmt::format("HTTP/1.1 {} {}\r\nContent-Type: {}\r\nContent-Length: {}\r\nAccept-Ranges: bytes\r\n{}Connection: close\r\n\r\n{}",
        answer.status, std::string_view(reason.data(), reason.size()), answer.type, answer.body.size() + left_, headers, answer.body);
}

/// Sends the answer. Files are sent in parts, so that slow readers don't fill the memory. All parts but the first wait in the queue of
/// downloads, which leaves most of the bandwidth to those who play.
void Server::Line::Send(Fault fault)
{
    if (fault == Fault::Slow)
        return SendSlowly(0);
    constexpr size_t most = 32 << 10;
    const size_t before = reply_.size(), size = std::min(left_, most);
    reply_.resize(before + size);
    if (size > 0 && !file_.read(&reply_[before], std::streamsize(size)))
        return Cut(); // the file was shortened meanwhile, so the promised length can't be sent
    left_ -= size;
    if (Turns* turns = before > 0 ? server_.turns : server_.downloads)
        turns->Sends(reply_.size());
    CutAfter(std::chrono::minutes(2)); // otherwise a client that doesn't read would keep the reply in memory for ever
    asio::async_write(socket_, asio::buffer(reply_), [self = shared_from_this()](boost::system::error_code error, size_t) {
        self->timer_.cancel();
        if (error || self->serverLives_.expired())
            return self->End();
        if (self->left_ == 0)
            return self->Close();
        self->reply_.clear();
        self->InTurn(self->server_.downloads, [line = self.get()] { line->Send(Fault::None); });
    });
}

/// Closes the connection once the client has received everything. If it were closed at once, the system would keep unread answers, and
/// thousands of these would fill its memory.
void Server::Line::Close()
{
    isAnswered = true;
    file_.close();
    buffer_.clear();
    for (std::string* text : { &reply_, &parser_.get().body() }) // frees their memory, as thousands of connections may stay open
        std::string().swap(*text);
    buffer_.shrink_to_fit();
    boost::system::error_code ignored;
    socket_.shutdown(tcp::socket::shutdown_send, ignored);
    CutAfter(std::chrono::minutes(2));
    socket_.async_wait(tcp::socket::wait_read, [self = shared_from_this()](boost::system::error_code) {
        std::array<char, 100> more;
        boost::system::error_code error;
        self->socket_.read_some(asio::buffer(more), error);
        const bool isGone = error && error != asio::error::eof; // the connection was reset, so the client reads nothing more
        if (isGone || self->HasItsAnswer())
            self->End();
    });
}

/// Sends the reply in about ten parts with pauses, to simulate a slow connection.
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

}
