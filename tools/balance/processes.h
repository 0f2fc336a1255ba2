#pragma once

#include "core/log.h"

#include <deque>
#include <functional>
#include <thread>
#include <vector>

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

/// Runs fights in separate processes, because a process can run only one battle at a time. There are as many processes at once as the
/// computer has cores.
template <class Result>
class Processes {
public:
    ~Processes()
    {
        while (!groups_.empty())
            Hear();
    }

    /// Calls `play` with each seed, beginning with 1, and then `done` with the results of those that didn't fail. `done` is called for the
    /// groups in the order in which they were added.
    void Add(std::function<Result(int32_t seed)> play, int32_t seeds, std::function<void(const std::vector<Result>& results)> done)
    {
        groups_.push_back({ std::move(done), seeds, {}, {} });
        for (int32_t seed = 1; seed <= seeds; ++seed) {
            for (; running_ >= std::max(1u, std::thread::hardware_concurrency()); Hear()) { }
            groups_.back().pipes.push_back(Begin(play, seed));
            ++running_;
        }
    }

private:
    struct Group {
        std::function<void(const std::vector<Result>& results)> done;
        int32_t left;
        std::deque<int> pipes;
        std::vector<Result> results;
    };

    /// Starts a process. Returns the file descriptor of the pipe from which its result can be read.
    static int Begin(const std::function<Result(int32_t)>& play, int32_t seed)
    {
        int ends[2];
        if (pipe(ends) != 0)
            throw std::runtime_error("there are no pipes left");
        if (fork() == 0) {
            dup2(open("/dev/null", O_WRONLY), STDOUT_FILENO);
            Result result;
            try {
                result = play(seed);
            } catch (const std::exception& error) {
                if (seed == 1) // only once, since the other seeds fail in the same way
                    fmt::print(stderr, "{}\n", error.what());
            }
            [[maybe_unused]] const ssize_t written = write(ends[1], &result, sizeof result);
            _exit(0);
        }
        close(ends[1]);
        return ends[0];
    }

    /// Waits for the next result. If it completes a group, passes the group's results to its `done`.
    void Hear()
    {
        Group& group = groups_.front();
        Result result;
        if (read(group.pipes.front(), &result, sizeof result) == sizeof result)
            group.results.push_back(result);
        close(group.pipes.front());
        group.pipes.pop_front();
        wait(nullptr);
        --running_;
        if (--group.left > 0)
            return;
        group.done(group.results);
        groups_.pop_front();
    }

    std::deque<Group> groups_;
    size_t running_ = 0;
};
