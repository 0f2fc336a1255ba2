#pragma once

#include "core/datetime.h"
#include "platform/gameobject.h"

#include <glm/vec2.hpp>

/// Functions for single coordinates, for TransformExtensions: SetPositionX(hero, 3), AddPositionX(hero, 1).
#define COORDINATE(Group, Axis, axis)                                                                                                      \
    static void Set##Group##Axis(const GameObject& object, float value)                                                                    \
    {                                                                                                                                      \
        auto changed = Group(object);                                                                                                      \
        changed.axis = value;                                                                                                              \
        Group(object, changed);                                                                                                            \
    }                                                                                                                                      \
    static void Add##Group##Axis(const GameObject& object, float value) { Set##Group##Axis(object, Group(object).axis + value); }
#define COORDINATES(Group) COORDINATE(Group, X, x) COORDINATE(Group, Y, y) COORDINATE(Group, Z, z)

/// Position, rotation and size of scene objects and widgets. For a widget, the position is its `shift` from where the layout has put it (to
/// the right and down), the scale is `scale`, and the angle `turn`.
class TransformExtensions {
public:
    // clang-format off
    COORDINATES(Position)
    COORDINATES(LocalPosition)
    COORDINATES(EulerAngles)
    COORDINATES(LocalEulerAngles)
    COORDINATES(LocalScale)
    COORDINATES(Rotation)
    COORDINATE(Rotation, W, w)
    COORDINATES(LocalRotation)
    COORDINATE(LocalRotation, W, w)
    COORDINATE(AnchorPosition, X, x)
    COORDINATE(AnchorPosition, Y, y)
    // clang-format on

    static void AddAnchorPosition(const GameObject& element, glm::vec2 way) { AnchorPosition(element, AnchorPosition(element) + way); }

    /// Set the size of a widget, whatever its content needs.
    static void SetWdith(const GameObject& element, float width);
    static void SetHeight(const GameObject& element, float height);
    static void SetSize(const GameObject& element, float width, float height);
    static void AddWdith(const GameObject& element, float width);
    static void AddHeight(const GameObject& element, float height);
    // Move one side of a widget that fills its parent. The other sides stay where they are.
    static void SetLeft(const GameObject& element, float left);
    static void SetRight(const GameObject& element, float right);
    static void SetTop(const GameObject& element, float top);
    static void SetBottom(const GameObject& element, float bottom);

    /// Returns the direct child with that name, or else the first one at a deeper level. Inactive objects are found as well.
    static Ref<GameObject> FindDeepChild(const GameObject& parent, std::string_view name);
    /// Returns the first component T whose object has that name, in this object and its children.
    template <class T>
    static Ref<T> SearchComponent(GameObject& object, std::string_view name, Look look = Look::ActiveOnly)
    {
        for (const Ref<T>& found : object.FindAll<T>(look)) {
            if (found->object->name == name)
                return found;
        }
        return nullptr;
    }
    /// Destroys all children.
    static void Clear(const GameObject& parent);
    /// Returns where the object would be after a turn about an axis through `point`.
    static glm::vec3 GetRotateAroundResult(const GameObject& object, const glm::vec3& point, const glm::vec3& axis, float degrees);
    /// Returns a rotation by this angle within the plane of the picture. For mirrored pictures, whose scale is negative in one direction,
    /// it turns the other way.
    static glm::quat TransformRotateVector2D(const GameObject& object, float angle);
    /// Returns the same rotation, added to that of the object in the world. Only z of `angles` is used.
    static glm::quat TransformRotateVector2D(const GameObject& object, const glm::vec3& angles);
    /// Returns a key for a sound that belongs to one object.
    static std::string GetSoundhallKeySound(const GameObject& object, std::string_view sound);
    static std::string GetSoundhallKeySound(std::string_view key, std::string_view sound) { return std::string(sound).append(key); }

    /// Returns the distance from the canvas's centre to that of a widget, to the right and down. With this `shift`, a centred widget is
    /// moved to the same place.
    static glm::vec2 TransformToCanvasLocalPosition(const GameObject& element, const GameObject& canvas);

    // Position, rotation and scale as whole values; the functions above change single coordinates.
    static glm::vec3 Position(const GameObject& object) { return object.transform->WorldPosition(); }
    static void Position(const GameObject& object, const glm::vec3& at) { object.transform->WorldPosition(at); }
    static glm::vec3 LocalPosition(const GameObject& object);
    static void LocalPosition(const GameObject& object, const glm::vec3& at);
    /// Returns the rotation in the world.
    static glm::quat Rotation(const GameObject& object);
    static void Rotation(const GameObject& object, const glm::quat& turn);
    static glm::quat LocalRotation(const GameObject& object) { return object.transform->rotation; }
    static void LocalRotation(const GameObject& object, const glm::quat& turn) { object.transform->rotation = turn; }
    static glm::vec3 EulerAngles(const GameObject& object);
    static void EulerAngles(const GameObject& object, const glm::vec3& degrees);
    static glm::vec3 LocalEulerAngles(const GameObject& object);
    static void LocalEulerAngles(const GameObject& object, const glm::vec3& degrees);
    static glm::vec3 LocalScale(const GameObject& object);
    static void LocalScale(const GameObject& object, const glm::vec3& scale);
    static glm::vec2 AnchorPosition(const GameObject& element);
    static void AnchorPosition(const GameObject& element, glm::vec2 at);
};

#undef COORDINATES
#undef COORDINATE

class Vector2Extensions {
public:
    /// Returns the overlap of two ranges, which are given as first index and end: its first index, and its length.
    static glm::ivec2 IntersectionRange(glm::vec2 range, glm::vec2 other);
    /// Returns the angle of a direction in degrees, counter-clockwise from the right, from 0 to below 360.
    static float ToAngle(glm::vec2 way);
};

class DateTimeExtensions {
public:
    /// Convert between dates and timestamps in the device's time zone.
    static DateTime DateTimeFromUnixTime(int32_t timestamp) { return DateTime::FromStamp(timestamp); }
    static int32_t UnixTime(const DateTime& time) { return static_cast<int32_t>(time.Stamp()); }
};
