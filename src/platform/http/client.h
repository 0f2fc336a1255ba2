#pragma once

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

struct Request {
    /// http or https; anything else fails.
    std::string address;
    std::vector<std::string> headers {}; // "Name: value"
    /// Makes it a POST.
    std::string post {};
    /// A part of the file, as servers count: both ends included.
    std::string range {}; // "0-99"

    /// Where a download goes, for whatever does not belong into memory. With `isResumed` it goes on from what
    /// the file has, if the server can; else it begins anew. An error page never gets into the file.
    std::filesystem::path file {};
    bool isResumed = false;

    double connectSeconds = 10;
    /// For the whole request; 0 is for ever.
    double seconds = 30;
    /// Fails when so long nothing came.
    double idleSeconds = 20;
};

struct Reply {
    /// 0 when no reply came; then `error` says why.
    int status = 0;
    std::string body;
    std::string error;

    bool IsGood() const { return error.empty() && status < 400; }
};

/// A request under way, as the game's thread sees it.
class Transfer {
public:
    bool IsDone() const { return isDone_; }
    /// Empty until it is done.
    const Reply& Answer() const { return reply_; }
    /// Bytes of this request so far, and in all (0 while unknown).
    int64_t Received() const { return line_->received; }
    int64_t Total() const { return line_->total; }
    float Progress() const { return IsDone() ? 1 : Total() > 0 ? static_cast<float>(Received()) / static_cast<float>(Total()) : 0; }
    /// Ends it soon; its handler is not called any more.
    void Cancel() { line_->isCancelled = true; }

private:
    friend class Client;

    /// What both threads look at.
    struct Line {
        std::atomic<int64_t> received = 0, total = 0;
        std::atomic<bool> isCancelled = false;
    };

    std::shared_ptr<Line> line_ = std::make_shared<Line>();
    std::shared_ptr<void> mark_;
    std::function<void(const Reply&)> done_;
    Reply reply_;
    bool isDone_ = false;
};

/// HTTP for the game: `world.Get<http::Client>()`. A thread of its own does the work; handlers run on the
/// game's thread, at the start of a frame. Nothing here is ever written to a log.
class Client {
public:
    explicit Client(World& world);
    ~Client();

    /// `done` is called once, also after a failure, unless `owner` is dead by then.
    std::shared_ptr<Transfer> Send(Request request, Object& owner, std::function<void(const Reply&)> done);
    /// For routines: `co_await Until([transfer] { return transfer->IsDone(); })`.
    std::shared_ptr<Transfer> Send(Request request);

private:
    class Worker;

    void Finish(uint64_t number, Reply reply);

    World& world_;
    uint64_t lastNumber_ = 0;
    std::map<uint64_t, std::shared_ptr<Transfer>> transfers_;
    std::unique_ptr<Worker> worker_;
};

}
