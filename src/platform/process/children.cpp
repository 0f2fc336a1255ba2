#include "platform/process/children.h"

#include "platform/world.h"

#include <fmt/format.h>

#include <cstring>
#include <mutex>
#include <thread>

#include <csignal>
#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/eventfd.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

extern char** environ;

namespace process {

using Clock = std::chrono::steady_clock;

/// The data that the game's thread and the waiting thread share. Each child has a process file descriptor, because the system may reuse its
/// process id as soon as it has ended.
struct Children::Watch {
    struct Child {
        int32_t id;
        int handle;
        std::function<void()> ended;
        std::optional<Clock::time_point> killBy;
    };

    explicit Watch(Inbox& inbox)
        : inbox(&inbox)
    {
    }
    ~Watch() { close(wake); }

    void Wait();
    int Timeout();
    void TakeEnded(const std::vector<pollfd>& handles);

    const int wake = eventfd(0, EFD_CLOEXEC);
    std::mutex mutex;
    Inbox* inbox; // null after the world has been destroyed
    std::vector<Child> children;
};

namespace {

/// Returns pointers to the texts, and a null pointer at the end.
std::vector<char*> AsList(const std::vector<std::string>& texts)
{
    std::vector<char*> list;
    for (const std::string& text : texts)
        list.push_back(const_cast<char*>(text.c_str()));
    list.push_back(nullptr);
    return list;
}

/// Returns the environment variables of this program and some more.
std::vector<std::string> Environment(const std::vector<std::string>& added)
{
    std::vector<std::string> all = added;
    for (char** entry = environ; *entry; ++entry)
        all.emplace_back(*entry);
    return all;
}

std::runtime_error Failed(const Command& command, int error)
{
    return std::runtime_error(fmt::format("{} can't be started: {}", command.program, std::strerror(error)));
}

/// Starts a program. Of the open files, it inherits only standard output and standard error.
int32_t Spawn(const Command& command)
{
    std::vector<std::string> words { command.program };
    words.insert(words.end(), command.arguments.begin(), command.arguments.end());
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);
    pid_t id = 0;
    const std::vector<std::string> environment = Environment(command.environment);
    const int error = posix_spawn(&id, command.program.c_str(), &files, nullptr, AsList(words).data(), AsList(environment).data());
    posix_spawn_file_actions_destroy(&files);
    if (error != 0)
        throw Failed(command, error);
    return id;
}

void Signal(int handle, int signal) { syscall(SYS_pidfd_send_signal, handle, signal, nullptr, 0); }

}

Children::Children(World& world)
    : watch_(std::make_shared<Watch>(world.inbox))
{
    if (watch_->wake < 0)
        throw std::runtime_error("too many files are open to watch other programs");
    std::thread([watch = watch_] { watch->Wait(); }).detach(); // the thread ends when the world is gone and the last child has ended
}

Children::~Children()
{
    const std::lock_guard lock(watch_->mutex);
    watch_->inbox = nullptr;
    eventfd_write(watch_->wake, 1);
}

int32_t Children::Start(const Command& command, std::function<void()> ended)
{
    const int32_t id = Spawn(command);
    const int handle = static_cast<int>(syscall(SYS_pidfd_open, id, 0));
    if (handle < 0) { // such as when too many files are open; its end would never be noticed
        const int error = errno;
        kill(id, SIGKILL);
        waitpid(id, nullptr, 0);
        throw Failed(command, error);
    }
    const std::lock_guard lock(watch_->mutex);
    watch_->children.push_back({ id, handle, std::move(ended), {} });
    eventfd_write(watch_->wake, 1);
    return id;
}

void Children::Kill(int32_t id)
{
    const std::lock_guard lock(watch_->mutex);
    const auto found = std::ranges::find(watch_->children, id, &Watch::Child::id);
    if (found == watch_->children.end() || found->killBy)
        return;
    Signal(found->handle, SIGTERM);
    found->killBy = Clock::now() + std::chrono::seconds(2);
    eventfd_write(watch_->wake, 1);
}

size_t Children::Count() const
{
    const std::lock_guard lock(watch_->mutex);
    return watch_->children.size();
}

/// The main function of the thread that waits for child processes to end.
void Children::Watch::Wait()
{
    for (;;) {
        std::vector<pollfd> handles { { wake, POLLIN, 0 } };
        {
            const std::lock_guard lock(mutex);
            if (!inbox && children.empty())
                return;
            for (const Child& child : children)
                handles.push_back({ child.handle, POLLIN, 0 });
        }
        poll(handles.data(), handles.size(), Timeout());
        eventfd_t ignored;
        if (handles[0].revents)
            eventfd_read(wake, &ignored);
        TakeEnded(handles);
    }
}

/// Kills the children whose time to end by themselves is over. Returns the milliseconds until the next one is due, or -1 if there is none.
int Children::Watch::Timeout()
{
    const std::lock_guard lock(mutex);
    int timeout = -1;
    for (Child& child : children) {
        if (!child.killBy)
            continue;
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(*child.killBy - Clock::now()).count();
        if (left <= 0)
            Signal(child.handle, SIGKILL);
        else
            timeout = static_cast<int>(timeout < 0 ? left : std::min<int64_t>(timeout, left));
    }
    return timeout;
}

/// Removes the children that have ended, and passes their callbacks to the game's thread.
void Children::Watch::TakeEnded(const std::vector<pollfd>& handles)
{
    const std::lock_guard lock(mutex);
    std::erase_if(children, [&](Child& child) {
        const auto found = std::ranges::find(handles, child.handle, &pollfd::fd);
        if (found == handles.end() || !found->revents)
            return false;
        waitpid(child.id, nullptr, 0);
        close(child.handle);
        if (inbox)
            inbox->Put(std::move(child.ended));
        return true;
    });
}

}
