#pragma once

#include <map>
#include <string>

class World;

namespace store {

/// Passwords and session keys of this device. They are on the disk in encrypted form only; the key lies beside them
/// in a file that nobody but the user can read.
class Credentials {
public:
    explicit Credentials(World& world);

    /// Empty when there is none.
    std::string Get(const std::string& name) const;
    /// An empty one is forgotten. One that can't be written throws.
    void Set(const std::string& name, const std::string& secret);

private:
    std::string folder_;
    std::map<std::string, std::string> secrets_;
};

}
