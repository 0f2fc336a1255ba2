#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class World;

/// Starts other programs, without a shell: each value in `arguments` is exactly one argument.
namespace process {

struct Command {
    std::string program;
    std::vector<std::string> arguments;
    /// Additional environment variables, as "NAME=value". Unlike arguments, other users of the machine can't read them.
    std::vector<std::string> environment;
};

/// The child processes of this program: `world.Get<process::Children>()`. One thread waits for all of them. They keep running when the
/// world is destroyed, unless Kill was called.
class Children {
public:
    explicit Children(World& world);
    ~Children();

    /// Starts a program and returns its process id. Throws if that fails. `ended` is called on the game's thread when the program has
    /// ended.
    int32_t Start(const Command& command, std::function<void()> ended);
    /// Asks the program to end (SIGTERM), and kills it after two seconds. Does nothing if it has already ended.
    void Kill(int32_t id);
    size_t Count() const;

private:
    struct Watch;
    std::shared_ptr<Watch> watch_;
};

}
