#pragma once

#include "platform/http/client.h"

#include <mutex>
#include <thread>

typedef void CURL;
typedef void CURLM;

namespace http {

/// The thread that runs the client's requests. Both sides identify a request by its number.
class Client::Worker {
public:
    /// Called on the worker's thread when a request is done.
    using Finished = std::function<void(uint64_t number, Reply reply)>;

    explicit Worker(Finished finished);
    ~Worker();

    void Add(uint64_t number, Request request, std::shared_ptr<Transfer::Line> line);

private:
    struct Job;

    void Run();
    void TakeNew();
    void BeginWaiting();
    void End(CURL* handle, int result);

    Finished finished_;
    CURLM* multi_; // the set of transfers that libcurl runs at the same time
    std::mutex mutex_;
    std::vector<std::unique_ptr<Job>> added_;
    bool isEnding_ = false;
    std::vector<std::unique_ptr<Job>> waiting_; // the oldest first
    static constexpr ptrdiff_t mostAtOnce = 6; // as many downloads as in a browser
    ptrdiff_t mostDownloads_ = mostAtOnce; // lowered while the server interrupts downloads
    std::map<CURL*, std::unique_ptr<Job>> jobs_;
    std::thread thread_;
};

}
