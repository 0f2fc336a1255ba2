#pragma once

#include "platform/gameobject.h"

#include <glm/vec2.hpp>

/// What screens and battles do with scene objects. Positions, angles and scales need no helper: they are plain
/// members of the transform, and sizes those of the widget.
class TransformExtensions {
public:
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

    /// How far the middle of an element on the screen is from the canvas's middle, right and down: the `shift` that
    /// brings something centred there to it.
    static glm::vec2 TransformToCanvasLocalPosition(const GameObject& element, const GameObject& canvas);

    /// Hides by breadth, so that the object still counts as active.
    static void visableScale(const GameObject& object, bool isShow);
    static bool GetVisableScale(const GameObject& object) { return object.transform->scale.x != 0; }
};

class Vector2Extensions {
public:
    /// Where two ranges meet, each given as first and end: the first common index and how many there are.
    static glm::ivec2 IntersectionRange(glm::vec2 range, glm::vec2 other);
    /// Degrees from the right, counter-clockwise, from 0 up to 360.
    static float ToAngle(glm::vec2 way);
};
