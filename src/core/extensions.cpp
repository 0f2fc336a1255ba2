#include "core/extensions.h"

#include "platform/ui/widget.h"
#include "platform/world.h"

#include <cmath>

Ref<GameObject> TransformExtensions::FindDeepChild(const GameObject& parent, std::string_view name)
{
    const Transform& place = *parent.transform;
    for (size_t i = 0; i < place.ChildCount(); ++i) {
        if (place.Child(i)->name == name)
            return place.Child(i);
    }
    for (size_t i = 0; i < place.ChildCount(); ++i) {
        if (const Ref<GameObject> found = FindDeepChild(*place.Child(i), name))
            return found;
    }
    return nullptr;
}

void TransformExtensions::Clear(const GameObject& parent)
{
    for (size_t i = 0; i < parent.transform->ChildCount(); ++i)
        parent.transform->Child(i)->Destroy();
}

glm::vec3 TransformExtensions::GetRotateAroundResult(const GameObject& object, const glm::vec3& point, const glm::vec3& axis, float degrees)
{
    return glm::angleAxis(glm::radians(degrees), glm::normalize(axis)) * (object.transform->WorldPosition() - point) + point;
}

glm::quat TransformExtensions::TransformRotateVector2D(const GameObject& object, float angle)
{
    bool isMirrored = false;
    for (Ref<const GameObject> each = object; each; each = each->transform->Parent())
        isMirrored ^= each->transform->scale.x * each->transform->scale.y < 0;
    return glm::angleAxis(glm::radians(isMirrored ? -angle : angle), glm::vec3(0, 0, 1));
}

glm::quat TransformExtensions::TransformRotateVector2D(const GameObject& object, const glm::vec3& angles)
{
    glm::quat turn = TransformRotateVector2D(object, angles.z);
    for (Ref<const GameObject> each = object; each; each = each->transform->Parent())
        turn = each->transform->rotation * turn;
    return turn;
}

std::string TransformExtensions::GetSoundhallKeySound(const GameObject& object, std::string_view sound)
{
    return fmt::format("{}{}", sound, object.Id());
}

glm::vec2 TransformExtensions::TransformToCanvasLocalPosition(const GameObject& element, const GameObject& canvas)
{
    return element.Find<Widget>()->OnScreen().Middle() - canvas.Find<Widget>()->OnScreen().Middle();
}

void TransformExtensions::visableScale(const GameObject& object, bool isShow) { object.transform->scale.x = isShow ? 1 : 0; }

glm::ivec2 Vector2Extensions::IntersectionRange(glm::vec2 range, glm::vec2 other)
{
    const int first = int(std::max(range.x, other.x));
    return { first, int(std::min(range.y - 1, other.y - 1)) - first + 1 };
}

float Vector2Extensions::ToAngle(glm::vec2 way)
{
    const float angle = glm::degrees(std::atan2(way.y, way.x));
    return angle < 0 ? std::fmod(angle + 360, 360.f) : angle; // a hair below 0 is 0
}
