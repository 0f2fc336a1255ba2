#pragma once

#include "platform/http/address.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>

class Turns;

namespace boost::asio {
class io_context;
}

namespace http {

struct Query {
    std::string path; // "/packs/town"
    Values values;
    std::string body;
    Values cookies {};

    /// Returns the value of a query parameter, or an empty string.
    std::string operator[](std::string_view name) const;
};

struct Answer {
    int status = 200;
    std::string body;
    std::string type = "application/json";
    Values cookies {}; // cookies that the client stores and sends with its next requests
    std::filesystem::path file {}; // if set, this file is sent instead of `body`, part by part
};

/// Faults that tests can make a server simulate.
enum class Fault : uint8_t {
    None,
    Missing, // replies with status 404
    Failing, // replies with status 503
    Damaged, // changes one byte of the reply
    Broken, // closes the connection in the middle of the reply
    Slow, // sends a tenth of the reply every 50 ms
    Silent, // never replies
};

/// A secret folder name with which each path must begin, so that strangers can't use the server. Other requests are answered with `refusal`
/// and status 200, by another thread, so they don't delay anybody.
struct Key {
    std::string folder {}; // if empty, all paths are answered
    std::string refusal {};
};

/// A small HTTP server on the loopback address, for the local services and for tests. It runs on the thread that runs `context`. Browsers
/// can open its pages, but requests from pages of other sites are refused.
class Server {
public:
    using Handler = std::function<Answer(const Query&)>;

    /// Port 0 chooses a free port. If the port is in use, throws an error that names it. `handler` gets each path without the secret folder
    /// of `key`.
    Server(boost::asio::io_context& context, Handler handler, uint16_t port = 0, Key key = {});
    ~Server();

    uint16_t Port() const;
    /// A callback that returns which account a request is from (see Budget). If it is null, all requests count as those of strangers.
    std::function<std::string(const Query&)> payer;
    /// If `turns` is set, each request waits for its turn there. If `downloads` is set, each further part of a long file waits there.
    Turns *turns = nullptr, *downloads = nullptr;

    /// Returns "http://127.0.0.1:PORT", followed by the key's folder if there is one.
    std::string Address() const;

    /// The faults to simulate, by prefixes of paths. The longest matching prefix applies.
    std::map<std::string, Fault> faults;
    /// The number of requests that currently wait in vain because of Fault::Silent.
    int silenced = 0;

private:
    class Line;
    struct Gate;

    void LetIn();
    template <class Socket> void Take(Socket socket);
    void MakeRoom() const;
    Fault FaultOf(const std::string& path) const;

    Handler handler_;
    const std::string folder_; // "/" and the key, or nothing
    std::unique_ptr<Gate> gate_;
    std::shared_ptr<bool> lives_ = std::make_shared<bool>(true); // expires with the server, which pending callbacks check
};

/// Returns a handler that serves the files of a folder. Paths that lead out of it are refused.
Server::Handler FilesOf(std::filesystem::path folder);

}
