#include "core/constutility.h"
#include "platform/stage/set.h"
#include "platform/story/sequence.h"
#include "platform/world.h"
#include "presentation/scene/followers.h"

namespace command {

/// Scales the distance of the scene's fog. 1 is the distance that the scene defines.
class SetFogScale : public Command {
public:
    void OnStart() override
    {
        const Ref<stage::Set> set = In().world.Find<stage::Set>();
        if (!set)
            return;
        if (!MessageBus::IsHeard(ConstUtility::MESSAGEGAMEEVENT, ConstUtility::MESSAGEFILTERSETFOGSCALE))
            In().world.Create("Fog", set->object)->Add<M::Battle::Scene::FogFollowCamera>();
        MessageBus::SendMessage(ConstUtility::MESSAGEGAMEEVENT, M::Battle::Scene::FogScale { { x, y, z }, smooth, multiply != 0 }, {},
            ConstUtility::MESSAGEFILTERSETFOGSCALE);
    }

    float x = 1, y = 1, z = 1; // only `z`, the depth, has an effect
    float smooth = 0.1f; // seconds of the transition
    int32_t multiply = 0; // 1: the value multiplies the present scale instead of replacing it
};

}
DESCRIBE(command::SetFogScale, x, y, z, smooth, multiply)
