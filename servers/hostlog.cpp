#include "servers/hostlog.h"

#include "core/log.h"
#include "platform/values/utf8.h"

#include <spdlog/sinks/sink.h>

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <map>
#include <mutex>

namespace {

/// The terminal from which the servers were started, or -1.
int terminal = -1;

/// Opens the terminal a second time, so that its non-blocking mode applies to this process only. Returns -1 if there is none.
int ThisTerminal() { return isatty(1) ? open("/proc/self/fd/1", O_WRONLY | O_NONBLOCK | O_NOCTTY | O_CLOEXEC) : -1; }

/// A log that drops lines while there are too many of the same kind.
class FewOfEachKind : public spdlog::sinks::sink {
public:
    explicit FewOfEachKind(spdlog::sink_ptr log)
        : log_(std::move(log))
    {
    }

    void log(const spdlog::details::log_msg& message) override
    {
        const std::string_view line(message.payload.data(), message.payload.size());
        if (!IsWorthLogging(line))
            return;
        log_->log(message);
        const bool isLost = std::ferror(stdout) != 0;
        std::clearerr(stdout);
        if (!isLost)
            wasLost_ = false;
        else if (message.level >= spdlog::level::err && !wasLost_.exchange(true))
            hostlog::Tell(values::Harmless(line) + "\n");
    }
    void flush() override { log_->flush(); }
    void set_pattern(const std::string& pattern) override { log_->set_pattern(pattern); }
    void set_formatter(std::unique_ptr<spdlog::formatter> formatter) override { log_->set_formatter(std::move(formatter)); }

private:
    using Clock = std::chrono::steady_clock;

    /// Returns whether a line goes into the log. Of each kind, there may be twenty lines at once, and then one a minute. Lines of the same
    /// kind have the same first characters.
    bool IsWorthLogging(std::string_view line)
    {
        constexpr size_t beginning = 20, mostKinds = 1000;
        constexpr int most = 20;
        constexpr auto pause = std::chrono::minutes(1);
        const std::scoped_lock lock(mutex_);
        if (kinds_.size() >= mostKinds)
            kinds_.clear();
        const auto now = Clock::now();
        Clock::time_point& last = kinds_[std::string(line.substr(0, beginning))];
        if (last > now + (most - 1) * pause)
            return false;
        last = std::max(last, now) + pause;
        return true;
    }

    const spdlog::sink_ptr log_;
    std::mutex mutex_;
    std::atomic<bool> wasLost_ = false;
    std::map<std::string, Clock::time_point> kinds_; // by their first characters: the time at which all lines of that kind are forgotten
};

}

void hostlog::LeaveTerminal(const std::filesystem::path& log)
{
    terminal = ThisTerminal();
    dup2(open("/dev/null", O_RDONLY | O_CLOEXEC), 0);
    PrintInto(log);
}

void hostlog::PrintInto(const std::filesystem::path& log)
{
    std::error_code ignored;
    if (std::filesystem::is_symlink(log, ignored))
        std::filesystem::remove(log, ignored);
    const int file = open(log.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    dup2(file, 1);
    dup2(1, 2);
    close(file);
}

bool hostlog::HasTerminal() { return terminal >= 0; }

void hostlog::Tell(const std::string& line)
{
    if (terminal < 0 || write(terminal, line.data(), line.size()) != ssize_t(line.size())) [[maybe_unused]]
        const ssize_t written = write(1, line.data(), line.size());
}

void hostlog::KeepFewOfEachKind()
{
    for (spdlog::sink_ptr& log : spdlog::default_logger()->sinks())
        log = std::make_shared<FewOfEachKind>(log);
}

void hostlog::TurnOver(const std::filesystem::path& log)
{
    constexpr uintmax_t longest = 4 << 20;
    std::error_code ignored;
    if (const uintmax_t size = std::filesystem::file_size(log, ignored); ignored || size < longest)
        return;
    std::filesystem::rename(log, std::filesystem::path(log).replace_filename("log-before.txt"), ignored);
    PrintInto(log);
}
