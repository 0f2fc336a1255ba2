#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>

/// Shows notices on the desktop when their time has come, as long as the program runs.
class DesktopNotices {
public:
    using Show = std::function<void(const std::string& title, const std::string& text)>;

    /// `show` is called on a thread of its own. Without one the desktop's service for notifications is asked.
    explicit DesktopNotices(Show show = {});

    /// A notice with the same id is replaced. With `every`, it comes again and again.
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
    std::jthread thread_; // starts with the first notice, and ends before the other members
};
