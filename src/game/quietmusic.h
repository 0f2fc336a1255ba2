#pragma once

#include <map>
#include <string>

class World;

/// Makes background music quieter for a while. Tutorials, conversations and windows each set a factor of their own, and the volume is the
/// product of all. So nobody has to restore a volume that another one may have changed.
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
