#include "core/constutility.h"
#include "platform/stage/set.h"
#include "platform/story/sequence.h"
#include "platform/world.h"
#include "presentation/scene/followers.h"

namespace command {

/// Makes the fog of the scene nearer or farther: 1 is the fog that the scenery describes.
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

    float x = 1, y = 1, z = 1; // only z, the depth, has an effect
    float smooth = 0.1f; // seconds
    int32_t multiply = 0; // 1: the present scale is multiplied
};

}
DESCRIBE(command::SetFogScale, x, y, z, smooth, multiply)
