#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>

/// Shows notifications on the desktop at a given time, as long as the program runs.
class DesktopNotices {
public:
    using Show = std::function<void(const std::string& title, const std::string& text)>;

    /// `show` is called on a separate thread. If it is null, the desktop's notification service is used.
    explicit DesktopNotices(Show show = {});

    /// Adds a notification, which replaces one with the same id. With `every`, it is repeated at this interval.
    void Add(int64_t id, std::chrono::milliseconds delay, std::string title, std::string text, std::chrono::milliseconds every = {});
    void CancelAll();

private:
    struct Notice {
        std::chrono::system_clock::time_point due;
        std::string title, text;
        std::chrono::milliseconds every {};
    };
    void Run(const std::stop_token& stop);

    Show show_;
    std::mutex mutex_;
    std::condition_variable_any changed_;
    std::map<int64_t, Notice> notices_;
    std::jthread thread_; // started with the first notification; the last member, so that it ends before the others are destroyed
};
