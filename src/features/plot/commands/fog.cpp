#include "platform/stage/set.h"
#include "platform/story/sequence.h"
#include "platform/world.h"

/// Makes the fog of its scene nearer or farther: `scale` is 1 for the fog that the scenery describes.
class FogScale : public Component {
public:
    void To(float value, float seconds)
    {
        world.tweens.Kill(*this);
        world.tweens.Value(*this, scale_, value, seconds, [this](float now) { scale_ = now; });
    }
    float Scale() const { return scale_; }

private:
    void OnCreate() override
    {
        const Ref<stage::Set> set = object->Find<stage::Set>();
        set->weather = [self = Ref<FogScale>(*this), before = set->weather](stage::Air& air) {
            if (before)
                before(air);
            if (!self)
                return;
            air.fogFrom *= self->scale_;
            air.fogTo *= self->scale_;
        };
    }

    float scale_ = 1;
};
DESCRIBE(FogScale)

namespace command {

class SetFogScale : public Command {
public:
    void OnStart() override
    {
        const Ref<stage::Set> set = In().world.Find<stage::Set>();
        if (!set)
            return;
        Ref<FogScale> fog = set->object->Find<FogScale>();
        if (!fog)
            fog = set->object->Add<FogScale>();
        fog->To(multiply != 0 ? fog->Scale() * z : z, smooth);
    }

    float x = 1, y = 1, z = 1; // the depth counts
    float smooth = 0.1f; // seconds
    int32_t multiply = 0; // the scale that there is
};

}
DESCRIBE(command::SetFogScale, x, y, z, smooth, multiply)
