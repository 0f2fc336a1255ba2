#pragma once

#include "platform/http/address.h"
#include "platform/ref.h"

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class Object;
class World;

namespace http {

/// The bytes of disk space that downloads leave free, because other programs need to save files, too.
constexpr int64_t keptFree = 100 << 20;

struct Request {
    /// The URL. Requests with other schemes than http and https fail.
    std::string address;
    std::vector<std::string> headers {}; // "Name: value"
    /// The body. If it isn't empty, the request is a POST.
    std::string post {};
    /// The byte range of a partial request, both ends included.
    std::string range {}; // "0-99"

    /// The file that a download is written to, so that it needn't fit into memory. With `isResumed` the download continues at
    /// the end of an existing file if the server supports that; otherwise it starts again. Error pages are never written to the
    /// file.
    std::filesystem::path file {};
    bool isResumed = false;
    /// The largest allowed size of the downloaded file, so that a server can't fill the disk. If the server sends more, the download fails
    /// and the file is deleted.
    int64_t most = 1 << 30;

    double connectSeconds = 10;
    /// The time limit of the whole request. 0 means no limit.
    double seconds = 30;
    /// The request fails if no data arrives for so many seconds. Within this time, an interrupted download is tried again.
    double idleSeconds = 20;
};

struct Reply {
    /// The HTTP status, or 0 if there was no reply; then `error` says why.
    int status = 0;
    std::string body;
    std::string error;
    Values cookies {};

    bool IsGood() const { return error.empty() && status < 400; }
};

/// A request that was sent. Only the game's thread may use it.
class Transfer {
public:
    bool IsDone() const { return isDone_; }
    /// Returns the reply, which is empty until the request is done.
    const Reply& Answer() const { return reply_; }
    /// The number of bytes received so far, and the total (0 while it is unknown).
    int64_t Received() const { return line_->received; }
    int64_t Total() const { return line_->total; }
    float Progress() const { return IsDone() ? 1 : Total() > 0 ? static_cast<float>(Received()) / static_cast<float>(Total()) : 0; }
    /// Cancels the request. Its callback won't be called.
    void Cancel() { line_->isCancelled = true; }

private:
    friend class Client;

    /// The state that the game's thread shares with the worker thread.
    struct Line {
        std::atomic<int64_t> received = 0, total = 0;
        std::atomic<bool> isCancelled = false;
    };

    std::shared_ptr<Line> line_ = std::make_shared<Line>();
    std::shared_ptr<void> mark_; // see Underway; exists until the request is done
    std::string host_; // where the request was sent, and whose cookies the reply sets
    std::function<void(const Reply&)> done_;
    Reply reply_;
    bool isDone_ = false;
};

/// The HTTP client: `world.Get<http::Client>()`. Requests run on a thread of their own; callbacks run on the game's thread, at the start of
/// a frame. Cookies are stored encrypted on this device, and sent only to the host that they came from. The client never writes anything to
/// a log.
class Client {
public:
    explicit Client(World& world);
    ~Client();

    /// Sends a request. `done` is called once, also after a failure, unless `owner` is dead by then.
    std::shared_ptr<Transfer> Send(Request request, Object& owner, std::function<void(const Reply&)> done);
    /// Sends a request for a routine, which waits with `co_await Until([transfer] { return transfer->IsDone(); })`.
    std::shared_ptr<Transfer> Send(Request request);

private:
    class Worker;

    void Finish(uint64_t number, Reply reply);
    void Keep(const std::string& host, const Values& cookies) const;

    World& world_;
    uint64_t lastNumber_ = 0;
    std::map<uint64_t, std::shared_ptr<Transfer>> transfers_;
    std::unique_ptr<Worker> worker_;
};

}
