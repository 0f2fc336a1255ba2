#include "core/game/quietmusic.h"

#include "platform/audio/mixer.h"
#include "platform/world.h"

/// Sets the factor of `who`, and the music's volume to the product of all factors.
void QuietMusic::Factor(const std::string& who, float factor)
{
    factors_[who] = factor;
    float volume = 1;
    for (const auto& [name, each] : factors_)
        volume *= each;
    world_.Get<audio::Mixer>().ListVolume(volume);
}

/// Returns the factor of `who`, or 1 if none is set.
float QuietMusic::Factor(const std::string& who) const
{
    const auto found = factors_.find(who);
    return found == factors_.end() ? 1 : found->second;
}
