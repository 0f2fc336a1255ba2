#pragma once

#include "platform/inbox.h"

#include <any>
#include <cstdint>
#include <map>
#include <memory>

class World;

/// Runs work that would block the frame, such as reading large files, on threads of its own:
///
///     world.Get<Workers>().Run([path] { return ReadAll(path); }, [label](std::string text) { label->text = text; });
///
/// The first function runs on a worker thread and may use plain values only: no Ref, Keep or Ptr to anything that the game
/// changes. The second one receives its result on the game's thread. If the first one throws, the error is reported and the
/// second one isn't called.
class Workers {
public:
    explicit Workers(World& world);
    /// Waits for the work that is running. Its results are dropped, and work that hasn't begun is never done.
    ~Workers();

    template <class Work, class Done>
    void Run(Work work, Done done)
    {
        using Result = std::invoke_result_t<Work&>;
        if constexpr (std::is_void_v<Result>)
            Start(
                [work = std::move(work)]() mutable { return work(), std::any(); }, [done = std::move(done)](std::any&) mutable { done(); });
        else
            Start([work = std::move(work)]() mutable { return std::any(std::make_shared<Result>(work())); },
                [done = std::move(done)](std::any& result) mutable { done(std::move(*std::any_cast<std::shared_ptr<Result>&>(result))); });
    }

private:
    struct Threads;

    void Start(std::function<std::any()> work, std::function<void(std::any&)> done);
    void Finish(uint64_t number, std::any result, std::exception_ptr error);

    World& world_;
    uint64_t lastNumber_ = 0;
    struct Job {
        std::function<void(std::any&)> done;
        std::shared_ptr<void> mark;
    };
    std::map<uint64_t, Job> jobs_;
    std::unique_ptr<Threads> threads_;
};
