#include "boot/program/gamelog.h"

#include "core/device/zephykutil.h"
#include "platform/guard.h"
#include "platform/room/remote.h"
#include "platform/store/folder.h"

#include <csignal>
#include <set>
#include <span>

#include <execinfo.h>
#include <fcntl.h>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <link.h>
#include <unistd.h>

namespace {

using Path = std::filesystem::path;

constexpr std::array signals { SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT };
std::array<struct sigaction, signals.size()> usual; // the handlers that were set before

/// All data that the signal handler needs, because it must not allocate memory.
struct {
    int log = -1;
    std::string heading;
    std::string sign, name; // the path of a file that is written after a crash, and its content, the name of the log
} crash;

void Write(int file, std::string_view text) { [[maybe_unused]] const ssize_t written = write(file, text.data(), text.size()); }
void LeaveSign() { Write(open(crash.sign.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600), crash.name); }

/// Writes the stack to the log, and then lets the previous handler end the program.
void OnCrash(int signal)
{
    Write(crash.log, crash.heading);
    std::array<void*, 100> stack;
    backtrace_symbols_fd(stack.data(), backtrace(stack.data(), int(stack.size())), crash.log);
    LeaveSign();
    for (size_t i = 0; i < signals.size(); ++i)
        sigaction(signals[i], &usual[i], nullptr);
    raise(signal);
}

/// Sets the signal handler. It has a separate stack, because the usual one may have overflowed.
void WatchForCrashes()
{
    static std::array<char, 1 << 16> ownStack;
    const stack_t own { .ss_sp = ownStack.data(), .ss_flags = 0, .ss_size = ownStack.size() };
    sigaltstack(&own, nullptr);
    std::array<void*, 1> first;
    backtrace(first.data(), 1); // the first call loads a library, which isn't possible in a signal handler
    struct sigaction watch {};
    watch.sa_handler = OnCrash;
    watch.sa_flags = SA_ONSTACK;
    for (size_t i = 0; i < signals.size(); ++i)
        sigaction(signals[i], &watch, &usual[i]);
}

/// Appends the build id, which the linker has put into a note of the program, to the text `id`. Its file of line tables has the same one.
int ReadBuildId(dl_phdr_info* program, size_t, void* id)
{
    for (const auto& part : std::span(program->dlpi_phdr, program->dlpi_phnum)) {
        const auto padded = [](size_t size) { return (size + 3) / 4 * 4; };
        const auto* at = reinterpret_cast<const uint8_t*>(program->dlpi_addr + part.p_vaddr);
        for (const auto* end = at + part.p_memsz; part.p_type == PT_NOTE && at < end;) {
            const auto& note = *reinterpret_cast<const ElfW(Nhdr)*>(at);
            const uint8_t* content = at + sizeof note + padded(note.n_namesz);
            if (note.n_type == NT_GNU_BUILD_ID)
                *static_cast<std::string*>(id) += fmt::format("{:02x}", fmt::join(content, content + note.n_descsz, ""));
            at = content + padded(note.n_descsz);
        }
    }
    return 1; // the program itself comes first, and its libraries don't matter
}

/// Deletes the oldest logs, so that there is room for a new one.
void DropOldest(const Path& folder)
{
    constexpr size_t most = 5;
    std::set<Path> logs; // sorted by time, which is a part of their names
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        logs.insert(entry.path());
    for (; logs.size() >= most; logs.erase(logs.begin()))
        std::filesystem::remove_all(*logs.begin());
}

}

/// Begins a log in the device's folder. Remembers the last run's log if that run has crashed.
GameLog::GameLog(const Path& device)
{
    const Path folder = device / "logs", sign = device / "crashed";
    Guard(nullptr, "the sign of a crash", [&] {
        if (std::filesystem::is_regular_file(sign))
            crashed = folder / Path(store::ReadAll(sign)).filename();
        std::filesystem::remove_all(sign);
    });
    if (!std::filesystem::is_regular_file(crashed))
        crashed.clear();
    Guard(nullptr, "the game's log", [&] {
        std::filesystem::create_directories(folder);
        DropOldest(folder);
        file_ = M::KilnFileDebug::OpenDebugFile("game", M::KilnFileDebug::FileType::TXT, folder);
        const Path log = M::KilnFileDebug::PathOf(*file_);
        std::string build;
        dl_iterate_phdr(ReadBuildId, &build);
        crash = { open(log.c_str(), O_WRONLY | O_APPEND | O_CLOEXEC),
            fmt::format("The game has crashed. This is the stack of version {}, build {}, for addr2line:\n", Version(), build), sign,
            log.filename() };
        WatchForCrashes();
    });
}

std::string GameLog::Version() { return fmt::format("{} ({:x})", ZephykUtil::GetVersionCode(), room::RemoteCall::Checksum()); }

void GameLog::End(std::string_view why) { Write(crash.log, fmt::format("The game ends: {}\n", why)); }

void GameLog::Crash(std::string_view why)
{
    End(why);
    LeaveSign();
}
