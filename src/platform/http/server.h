#pragma once

#include "platform/http/address.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>

namespace boost::asio {
class io_context;
}

namespace http {

struct Query {
    std::string path; // "/packs/town"
    Values values;
    std::string body;

    /// Empty when there is none.
    std::string operator[](std::string_view name) const;
};

struct Answer {
    int status = 200;
    std::string body;
    std::string type = "application/json";
};

/// What a server does wrong when it is told to.
enum class Fault : uint8_t {
    None,
    Missing, // 404
    Failing, // 503
    Damaged, // one byte is another
    Broken, // the connection ends in the middle
    Slow, // a tenth of it every 50 ms
    Silent, // never says anything
};

/// A small server on this machine's own address, for the local services and for tests. It lives on the thread
/// that runs `context`.
class Server {
public:
    using Handler = std::function<Answer(const Query&)>;

    /// Port 0 takes a free one. A taken port throws and says so.
    Server(boost::asio::io_context& context, Handler handler, uint16_t port = 0);
    ~Server();

    uint16_t Port() const;
    /// "http://127.0.0.1:PORT"
    std::string Address() const;

    /// For all paths that begin so; the longest one holds.
    std::map<std::string, Fault> faults;
    /// Requests that wait for ever, because of a fault.
    int silenced = 0;

private:
    class Line;
    struct Gate;

    void Accept();
    Fault FaultOf(const std::string& path) const;

    Handler handler_;
    std::unique_ptr<Gate> gate_;
    std::shared_ptr<bool> lives_ = std::make_shared<bool>(true);
};

/// Answers with the files of a folder; a path never leads out of it.
Server::Handler FilesOf(std::filesystem::path folder);

}
