/*
 * Reads and writes placement through one set of functions for two kinds of objects: local
 * position, angles and scale come from the Widget if the object has one, and otherwise from its
 * transform. World rotation is composed by recursion through the parents, and a pair of helpers
 * converts between quaternions and degrees. The anchor, size and side functions need an object
 * with a widget. The rest searches hierarchies and calculates angles and ranges.
 */
#include "core/scene/extensions.h"

#include "platform/ui/widget.h"
#include "platform/world.h"

#include <fmt/format.h>

#include <cmath>

namespace {

/// Converts angles to a rotation. It turns first about z, then about x, and then about y.
glm::quat FromDegrees(const glm::vec3& degrees)
{
    const glm::vec3 angles = glm::radians(degrees);
    // The rightmost factor acts first. ToDegrees takes the matrix apart on the assumption of
    // exactly this order, so the two must change together.
    return glm::angleAxis(angles.y, glm::vec3(0, 1, 0)) * glm::angleAxis(angles.x, glm::vec3(1, 0, 0))
        * glm::angleAxis(angles.z, glm::vec3(0, 0, 1));
}

/// Returns the angles of a rotation in degrees, each from 0 to below 360.
glm::vec3 ToDegrees(const glm::quat& turn)
{
    // The columns are the turned axes. With the order of FromDegrees, axes[2] is (sin y * cos x,
    // -sin x, cos y * cos x), which yields x and y; z comes from the y components of the other
    // two.
    const glm::mat3 axes(glm::normalize(turn));
    const float nod = -axes[2].y;
    // when looking straight up or down, only the sum of the other two angles matters, so z is 0
    const bool isUpright = std::abs(nod) < 0.99999f;
    // The clamp keeps asin from returning NaN when rounding gives slightly more than 1. In the
    // upright case, x = 90, y = 50, z = 20 comes back as 90, 30, 0, which is the same rotation.
    const glm::vec3 angles(std::asin(std::clamp(nod, -1.f, 1.f)),
        isUpright ? std::atan2(axes[2].x, axes[2].z) : std::atan2(-axes[0].z, axes[0].x), isUpright ? std::atan2(axes[0].y, axes[1].y) : 0);
    // asin and atan2 also give negative angles: -30 becomes 330, while 45 becomes 405 and then 45
    // again.
    return glm::mod(glm::degrees(angles) + 360.f, 360.f);
}

/// Returns the object's widget, or null if it is an object of the 3D world.
Ref<Widget> Element(const GameObject& object) { return object.Find<Widget>(); }

}

glm::vec3 TransformExtensions::LocalPosition(const GameObject& object)
{
    const auto element = Element(object);
    return element ? glm::vec3(element->shift, 0) : object.transform->position;
}

// A widget has no depth: z is dropped here and reads as 0.
void TransformExtensions::LocalPosition(const GameObject& object, const glm::vec3& at)
{
    if (const auto element = Element(object))
        element->shift = at;
    else
        object.transform->position = at;
}

glm::quat TransformExtensions::Rotation(const GameObject& object)
{
    const auto parent = object.transform->Parent();
    return parent ? Rotation(*parent) * object.transform->rotation : object.transform->rotation;
}

void TransformExtensions::Rotation(const GameObject& object, const glm::quat& turn)
{
    const auto parent = object.transform->Parent();
    // Solves parent * local = turn for the local rotation. If the parent is turned by 90 degrees
    // about y and 120 are wanted, 30 are stored.
    object.transform->rotation = parent ? glm::inverse(Rotation(*parent)) * turn : turn;
}

glm::vec3 TransformExtensions::EulerAngles(const GameObject& object)
{
    // Rotation ignores a widget's `turn`, so a widget answers with its own angle, without the
    // turns of its parents.
    return Element(object) ? LocalEulerAngles(object) : ToDegrees(Rotation(object));
}

void TransformExtensions::EulerAngles(const GameObject& object, const glm::vec3& degrees)
{
    if (Element(object))
        LocalEulerAngles(object, degrees);
    else
        Rotation(object, FromDegrees(degrees));
}

glm::vec3 TransformExtensions::LocalEulerAngles(const GameObject& object)
{
    const auto element = Element(object);
    return element ? glm::vec3(0, 0, element->turn) : ToDegrees(object.transform->rotation);
}

void TransformExtensions::LocalEulerAngles(const GameObject& object, const glm::vec3& degrees)
{
    // A widget turns only within the picture, so x and y are ignored.
    if (const auto element = Element(object))
        element->turn = degrees.z;
    else
        object.transform->rotation = FromDegrees(degrees);
}

glm::vec3 TransformExtensions::LocalScale(const GameObject& object)
{
    const auto element = Element(object);
    return element ? glm::vec3(element->scale, 1) : object.transform->scale;
}

void TransformExtensions::LocalScale(const GameObject& object, const glm::vec3& scale)
{
    if (const auto element = Element(object))
        element->scale = scale;
    else
        object.transform->scale = scale;
}

glm::vec2 TransformExtensions::AnchorPosition(const GameObject& element) { return Element(element)->shift; }
void TransformExtensions::AnchorPosition(const GameObject& element, glm::vec2 at) { Element(element)->shift = at; }

void TransformExtensions::SetWdith(const GameObject& element, float width) { Element(element)->w = std::max(width, 0.f); }
void TransformExtensions::SetHeight(const GameObject& element, float height) { Element(element)->h = std::max(height, 0.f); }

void TransformExtensions::SetSize(const GameObject& element, float width, float height)
{
    SetWdith(element, width);
    SetHeight(element, height);
}

// Starts from the width in Place(), because `w` may be unwritten. Adding -130 to a width of 100
// gives 0, not -30.
void TransformExtensions::AddWdith(const GameObject& element, float width) { SetWdith(element, Element(element)->Place().w + width); }
void TransformExtensions::AddHeight(const GameObject& element, float height) { SetHeight(element, Element(element)->Place().h + height); }

namespace {

/// The distances of a widget's sides from those of its parent.
struct Sides {
    float left, top, right, bottom;
};

/// Returns these distances. A widget without a size of its own fills its parent, with the margins from its template.
Sides SidesOf(const Widget& element, const layout::Rect& room)
{
    // Both sizes must be written; otherwise x and y count as margins on both sides. In a parent
    // 300 wide, x = 20 and w = 250 give a right distance of 30, but without sizes it is 20.
    const bool isPlaced = element.w.IsWritten() && element.h.IsWritten();
    return { element.x, element.y, isPlaced ? room.w - element.x - element.w.points : element.x,
        isPlaced ? room.h - element.y - element.h.points : element.y };
}

/// Moves one side of an element to that distance from its parent's side. The other sides stay.
void Stretch(const GameObject& object, float Sides::* side, float away)
{
    const Ref<Widget> element = Element(object);
    const layout::Rect room = element->Parent()->Place();
    // All sides are read before the first write, because SidesOf depends on the values that are
    // replaced below.
    Sides sides = SidesOf(*element, room);
    sides.*side = away;
    element->at = { .free = true, .fill = false, .across = -1, .down = -1 };
    element->x = sides.left;
    element->y = sides.top;
    // With a parent 300 wide and distances of 50 and 20, the width is 230. If the distances exceed
    // the parent, the width is 0 and the opposite side can't keep its distance.
    element->w = std::max(0.f, room.w - sides.left - sides.right);
    element->h = std::max(0.f, room.h - sides.top - sides.bottom);
}

}

void TransformExtensions::SetLeft(const GameObject& element, float left) { Stretch(element, &Sides::left, left); }
void TransformExtensions::SetRight(const GameObject& element, float right) { Stretch(element, &Sides::right, right); }
void TransformExtensions::SetTop(const GameObject& element, float top) { Stretch(element, &Sides::top, top); }
void TransformExtensions::SetBottom(const GameObject& element, float bottom) { Stretch(element, &Sides::bottom, bottom); }

Ref<GameObject> TransformExtensions::FindDeepChild(const GameObject& parent, std::string_view name)
{
    const Transform& place = *parent.transform;
    for (size_t i = 0; i < place.ChildCount(); ++i) {
        if (place.Child(i)->name == name)
            return place.Child(i);
    }
    // Searches the whole subtree of one child before the next, so a deep match below the first
    // child wins over a shallower one below the second.
    for (size_t i = 0; i < place.ChildCount(); ++i) {
        if (const Ref<GameObject> found = FindDeepChild(*place.Child(i), name))
            return found;
    }
    return nullptr;
}

void TransformExtensions::Clear(const GameObject& parent)
{
    // Counting up needs Destroy to leave the list of children unchanged until the loop has ended.
    for (size_t i = 0; i < parent.transform->ChildCount(); ++i)
        parent.transform->Child(i)->Destroy();
}

glm::vec3 TransformExtensions::GetRotateAroundResult(const GameObject& object, const glm::vec3& point, const glm::vec3& axis, float degrees)
{
    // Turns the offset from `point`, then adds `point` again. An object at (2, 0, 0), turned by 90
    // degrees about y around (1, 0, 0), gets (1, 0, -1). The axis may have any length except 0.
    return glm::angleAxis(glm::radians(degrees), glm::normalize(axis)) * (object.transform->WorldPosition() - point) + point;
}

glm::quat TransformExtensions::TransformRotateVector2D(const GameObject& object, float angle)
{
    bool isMirrored = false;
    // Each mirroring flips the result, so a mirrored object in a mirrored parent counts as
    // unmirrored. Negative x and y together are a half turn, not a mirroring.
    for (Ref<const GameObject> each = object; each; each = each->transform->Parent())
        isMirrored ^= each->transform->scale.x * each->transform->scale.y < 0;
    return glm::angleAxis(glm::radians(isMirrored ? -angle : angle), glm::vec3(0, 0, 1));
}

glm::quat TransformExtensions::TransformRotateVector2D(const GameObject& object, const glm::vec3& angles)
{
    // The object's rotation stands on the left, so the added turn is about the object's own z
    // axis.
    return Rotation(object) * TransformRotateVector2D(object, angles.z);
}

std::string TransformExtensions::GetSoundhallKeySound(const GameObject& object, std::string_view sound)
{
    return fmt::format("{}{}", sound, object.Id());
}

glm::vec2 TransformExtensions::TransformToCanvasLocalPosition(const GameObject& element, const GameObject& canvas)
{
    return element.Find<Widget>()->OnScreen().Middle() - canvas.Find<Widget>()->OnScreen().Middle();
}

glm::ivec2 Vector2Extensions::IntersectionRange(glm::vec2 range, glm::vec2 other)
{
    const int first = int(std::max(range.x, other.x));
    // The ends are exclusive, hence the - 1. Ranges (2, 8) and (5, 12) give first index 5 and
    // length 3. Ranges that only touch give length 0, and separate ones a negative length.
    return { first, int(std::min(range.y - 1, other.y - 1)) - first + 1 };
}

float Vector2Extensions::ToAngle(glm::vec2 way)
{
    // atan2 gives -180 to 180, so straight down is -90 and becomes 270. A zero vector gives 0.
    const float angle = glm::degrees(std::atan2(way.y, way.x));
    return angle < 0 ? std::fmod(angle + 360, 360.f) : angle; // fmod turns the 360 that rounding can give into 0
}
