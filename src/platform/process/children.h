#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class World;

/// Programs that this one starts, without a shell between: one value is one argument.
namespace process {

struct Command {
    std::string program;
    std::vector<std::string> arguments;
    /// What is added to the environment, as "NAME=value". Other users of the machine can't read it, unlike arguments.
    std::vector<std::string> environment;
};

/// The running children of this process: `world.Get<process::Children>()`. One thread waits for all of them. They go on when
/// the world ends, unless somebody kills them.
class Children {
public:
    explicit Children(World& world);
    ~Children();

    /// Returns the process id. Throws when the program can't be started. `ended` is called on the game's thread.
    int32_t Start(const Command& command, std::function<void()> ended);
    /// Asks it to end, and makes it end two seconds later. Nothing happens when it has ended.
    void Kill(int32_t id);
    size_t Count() const;

private:
    struct Watch;
    std::shared_ptr<Watch> watch_;
};

}
