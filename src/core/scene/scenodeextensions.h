#pragma once

#include "platform/gameobject.h"

#include <concepts>

class ScenodeExtensions {
public:
    /// Puts an object, and all below it, on a layer from 0 to 31 (see LayerMask).
    static void SetLayerRecursively(GameObject& object, int32_t layer);
    /// Hides by breadth: the object stays active and keeps its room.
    static void visableScale(const GameObject& object, bool isShow);
    static bool GetVisableScale(const GameObject& object);
    static bool GetActive(const GameObject& object) { return object.ActiveInScene(); }
};

class KilnpartExtensions {
public:
    /// Adds a copy of `original`, with the values of its described fields, to `destination`.
    static Ref<Component> CopyComponent(Component& original, GameObject& destination);
    template <std::derived_from<Component> T>
    static Ref<T> CopyComponent(T& original, GameObject& destination)
    {
        return dynamic_cast<T*>(CopyComponent(static_cast<Component&>(original), destination).Get());
    }
    /// A copy below the parent, placed as the original is.
    static Ref<GameObject> InstantiateChild(GameObject& templet, GameObject& parent);
    template <class T> static Ref<T> InstantiateChild(GameObject& templet, GameObject& parent)
    {
        return InstantiateChild(templet, parent)->template Find<T>();
    }
    /// The object itself or one below it, by name.
    static Ref<Transform> SearchTransform(GameObject& object, std::string_view name);
    static Ref<Transform> SearchActiveTransform(GameObject& object, std::string_view name);
    static void DestroyChildren(GameObject& object);
    static void SetLayerRecursively(GameObject& object, int32_t layer) { ScenodeExtensions::SetLayerRecursively(object, layer); }
    static void SetLayerRecursively(GameObject& object, std::string_view layer);
    /// Calls back for all objects below this one, parents before their children.
    static void WalkChildren(const GameObject& object, const std::function<void(GameObject&)>& callback);
};

namespace Game::Utils::Extends {

/// Components of an object: `ScenodeExtends::AddComponentOnce<TownName>(*hero, [&](auto name) { name->text = "Anna"; })`.
class ScenodeExtends {
public:
    template <class T> static void AddComponent(GameObject& object, auto&& setter) { setter(object.Add<T>()); }
    template <class T>
    static Ref<T> AddComponentOnce(GameObject& object)
    {
        const Ref<T> known = object.Find<T>();
        return known ? known : object.Add<T>();
    }
    template <class T> static void AddComponentOnce(GameObject& object, auto&& setter) { setter(AddComponentOnce<T>(object)); }
    template <class T>
    static void DelComponent(GameObject& object)
    {
        if (const Ref<T> known = object.Find<T>())
            known->Destroy();
    }
    /// The setter gets none where there is no such component.
    template <class T> static void GetComponent(GameObject& object, auto&& setter) { setter(object.Find<T>()); }
    template <class T> static void SetComponent(GameObject& object, auto&& setter) { setter(object.Find<T>()); }
    /// Every active one, here and below.
    template <class T>
    static void MapComponent(GameObject& object, auto&& action)
    {
        for (const Ref<T>& found : object.FindAll<T>())
            action(found);
    }
};

}
