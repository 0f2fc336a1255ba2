#include "presentation/camera/targetfieldofview.h"

#include "platform/gameobject.h"
#include "platform/stage/body.h"
#include "platform/stage/prop.h"
#include "platform/stage/scenery.h"

#include <cmath>

DESCRIBE(M::Battle::Cameras::TargetFieldOfView, m_ZoomAmountMultiplier)

namespace M::Battle::Cameras {

namespace {

/// Returns half of the longest side of the box around all figures and objects in `target`. Effects don't count.
float MaxBoundsExtent(GameObject& target)
{
    glm::vec3 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
    const auto add = [&](const glm::vec3& from, const glm::vec3& to) {
        low = glm::min(low, from);
        high = glm::max(high, to);
    };
    for (const Ref<stage::Body>& body : target.FindAll<stage::Body>()) {
        const stage::Figure figure = stage::MakeFigure(body->look.text, /*detail=*/0.2f);
        const glm::vec3 place = body->transform->WorldPosition(), side(figure.reach * figure.size, 0, figure.reach * figure.size);
        add(place - side, place + side + glm::vec3(0, figure.top * figure.size, 0));
    }
    for (const Ref<stage::Prop>& prop : target.FindAll<stage::Prop>()) {
        const glm::vec3 place = prop->transform->WorldPosition();
        for (const stage::Vertex& vertex : stage::MakeScenery(stage::sceneries.Get(prop->scenery)).mesh.vertices)
            add(place + vertex.at, place + vertex.at);
    }
    const glm::vec3 size = glm::max(high - low, glm::vec3(0));
    return std::max({ size.x, size.y, size.z }) / 2;
}

}

void TargetFieldOfView::SetTarget(const Ref<Transform>& target)
{
    if (target_ == target)
        return;
    target_ = target;
    boundSize_ = target ? MaxBoundsExtent(*target->object) : 0;
}

void TargetFieldOfView::FollowTarget()
{
    if (target_)
        fieldOfView = glm::degrees(std::atan2(boundSize_, glm::distance(transform->WorldPosition(), target_->WorldPosition())))
            * m_ZoomAmountMultiplier;
}

}
