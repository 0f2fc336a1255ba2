#include "game/quietmusic.h"

#include "platform/audio/mixer.h"
#include "platform/world.h"

void QuietMusic::Factor(const std::string& who, float factor)
{
    factors_[who] = factor;
    float volume = 1;
    for (const auto& [name, each] : factors_)
        volume *= each;
    world_.Get<audio::Mixer>().ListVolume(volume);
}

float QuietMusic::Factor(const std::string& who) const
{
    const auto found = factors_.find(who);
    return found == factors_.end() ? 1 : found->second;
}
