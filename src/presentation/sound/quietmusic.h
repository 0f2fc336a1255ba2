#pragma once

#include <map>
#include <string>

class World;

/// Lowers the music of lists for a while. Lessons, talks and windows each have a factor of their own, and all are multiplied, so nobody
/// restores a volume that somebody else has changed in the meantime.
class QuietMusic {
public:
    explicit QuietMusic(World& world)
        : world_(world)
    {
    }
    /// Sets the factor of `who`. A factor of 1 ends its effect.
    void Factor(const std::string& who, float factor);
    /// Returns the factor of `who`, which is 1 if none is set.
    float Factor(const std::string& who) const;

private:
    World& world_;
    std::map<std::string, float> factors_;
};
