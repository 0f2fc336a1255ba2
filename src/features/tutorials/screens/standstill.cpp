#include "features/tutorials/screens/standstill.h"

#include "platform/world.h"
#include "town/scene/localrolecreater.h"
#include "ui/framework/main/townontop.h"

double Standstill::Seconds(World& world)
{
    constexpr double longestFrame = 0.5; // in seconds; after a longer frame the measurement begins again
    const double now = world.clock.RealNow();
    const Ref<Transform> role = Quorl2::Walk::LocalRoleCreater::role;
    const bool isHere = role && role->object->ActiveInScene() && IsTownOnTop(world);
    const glm::vec3 place = isHere ? role->WorldPosition() : glm::vec3(0);
    if (!isHere || place != place_ || now - lookedAt_ > longestFrame)
        since_ = now;
    place_ = place;
    lookedAt_ = now;
    return now - since_;
}
