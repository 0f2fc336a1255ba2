#pragma once

#include "core/datetime.h"
#include "platform/gameobject.h"

#include <glm/vec2.hpp>

/// One coordinate at a time, for the operations of TransformExtensions: SetPositionX(hero, 3), AddPositionX(hero, 1).
#define COORDINATE(Group, Axis, axis)                                                                                                      \
    static void Set##Group##Axis(const GameObject& object, float value)                                                                    \
    {                                                                                                                                      \
        auto changed = Group(object);                                                                                                      \
        changed.axis = value;                                                                                                              \
        Group(object, changed);                                                                                                            \
    }                                                                                                                                      \
    static void Add##Group##Axis(const GameObject& object, float value) { Set##Group##Axis(object, Group(object).axis + value); }
#define COORDINATES(Group) COORDINATE(Group, X, x) COORDINATE(Group, Y, y) COORDINATE(Group, Z, z)

/// What screens and battles do with scene objects. Elements of screens have no place in the world: their position is
/// their `shift`, right and down from where the layout put them, their scale is `scale` and their angle `turn`.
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

    /// How large an element is, whatever it holds.
    static void SetWdith(const GameObject& element, float width);
    static void SetHeight(const GameObject& element, float height);
    static void SetSize(const GameObject& element, float width, float height);
    static void AddWdith(const GameObject& element, float width);
    static void AddHeight(const GameObject& element, float height);
    // Each moves one side of an element that fills what it lies on. The others stay.
    static void SetLeft(const GameObject& element, float left);
    static void SetRight(const GameObject& element, float right);
    static void SetTop(const GameObject& element, float top);
    static void SetBottom(const GameObject& element, float bottom);

    /// A direct child of that name, else the first one deeper down; inactive ones too.
    static Ref<GameObject> FindDeepChild(const GameObject& parent, std::string_view name);
    /// The first T on the object of that name, here or below.
    template <class T>
    static Ref<T> SearchComponent(GameObject& object, std::string_view name, Look look = Look::ActiveOnly)
    {
        for (const Ref<T>& found : object.FindAll<T>(look)) {
            if (found->object->name == name)
                return found;
        }
        return nullptr;
    }
    static void Clear(const GameObject& parent);
    static glm::vec3 GetRotateAroundResult(const GameObject& object, const glm::vec3& point, const glm::vec3& axis, float degrees);
    /// A turn of so many degrees in the picture's own plane. Mirrored pictures, whose scale is negative one way, turn back.
    static glm::quat TransformRotateVector2D(const GameObject& object, float angle);
    /// The same on top of how the object stands in the world; only z counts.
    static glm::quat TransformRotateVector2D(const GameObject& object, const glm::vec3& angles);
    /// Names the sound that belongs to one object.
    static std::string GetSoundhallKeySound(const GameObject& object, std::string_view sound);
    static std::string GetSoundhallKeySound(std::string_view key, std::string_view sound) { return std::string(sound).append(key); }

    /// How far the middle of an element on the screen is from the canvas's middle, right and down: the `shift` that
    /// brings something centred there to it.
    static glm::vec2 TransformToCanvasLocalPosition(const GameObject& element, const GameObject& canvas);

    // Places, turns and sizes as one value; the functions above read and write single coordinates.
    static glm::vec3 Position(const GameObject& object) { return object.transform->WorldPosition(); }
    static void Position(const GameObject& object, const glm::vec3& at) { object.transform->WorldPosition(at); }
    static glm::vec3 LocalPosition(const GameObject& object);
    static void LocalPosition(const GameObject& object, const glm::vec3& at);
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
    /// Where two ranges meet, each given as first and end: the first common index and how many there are.
    static glm::ivec2 IntersectionRange(glm::vec2 range, glm::vec2 other);
    /// Degrees from the right, counter-clockwise, from 0 up to 360.
    static float ToAngle(glm::vec2 way);
};

class DateTimeExtensions {
public:
    /// By the device's clock and time zone.
    static DateTime DateTimeFromUnixTime(int32_t timestamp) { return DateTime::FromStamp(timestamp); }
    static int32_t UnixTime(const DateTime& time) { return static_cast<int32_t>(time.Stamp()); }
};
