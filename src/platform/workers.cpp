#include "platform/workers.h"

#include "platform/underway.h"
#include "platform/world.h"

#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>

struct Workers::Threads : boost::asio::thread_pool {
    using thread_pool::thread_pool;
};

Workers::Workers(World& world)
    : world_(world)
{
}

Workers::~Workers()
{
    if (threads_) {
        threads_->stop();
        threads_->join();
    }
}

/// Runs `work` on another thread, and then `done` with its result on the world's thread.
void Workers::Start(std::function<std::any()> work, std::function<void(std::any&)> done)
{
    if (!threads_)
        threads_ = std::make_unique<Threads>(2);
    const uint64_t number = ++lastNumber_;
    jobs_[number] = { std::move(done), world_.Get<Underway>().Mark() };
    boost::asio::post(*threads_, [this, number, work = std::move(work)] {
        std::any result;
        std::exception_ptr error;
        try {
            result = work();
        } catch (...) {
            error = std::current_exception();
        }
        world_.inbox.Put([this, number, result = std::move(result), error]() mutable { Finish(number, std::move(result), error); });
    });
}

/// Passes the result of finished work on. If the work has thrown an exception, throws it again, so that it is reported.
void Workers::Finish(uint64_t number, std::any result, std::exception_ptr error)
{
    const auto job = std::move(jobs_.extract(number).mapped());
    if (error)
        std::rethrow_exception(error);
    job.done(result);
}
