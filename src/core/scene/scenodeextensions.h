#pragma once

#include "platform/gameobject.h"

#include <concepts>

class ScenodeExtensions {
public:
    /// Puts an object and all its children on a layer from 0 to 31 (see LayerMask).
    static void SetLayerRecursively(GameObject& object, int32_t layer);
    /// Hides a widget by setting its horizontal scale to 0. The object stays active, and the layout still leaves room for it.
    static void visableScale(const GameObject& object, bool isShow);
    static bool GetVisableScale(const GameObject& object);
    static bool GetActive(const GameObject& object) { return object.ActiveInScene(); }
};

class KilnpartExtensions {
public:
    /// Adds a copy of `original` to `destination`, with the values of the fields that its DESCRIBE lists.
    static Ref<Component> CopyComponent(Component& original, GameObject& destination);
    template <std::derived_from<Component> T>
    static Ref<T> CopyComponent(T& original, GameObject& destination)
    {
        return dynamic_cast<T*>(CopyComponent(static_cast<Component&>(original), destination).Get());
    }
    /// Returns a copy that is a child of `parent`, with the same position as the original.
    static Ref<GameObject> InstantiateChild(GameObject& templet, GameObject& parent);
    template <class T> static Ref<T> InstantiateChild(GameObject& templet, GameObject& parent)
    {
        return InstantiateChild(templet, parent)->template Find<T>();
    }
    /// Returns the object or the first child with that name.
    static Ref<Transform> SearchTransform(GameObject& object, std::string_view name);
    /// Does the same, but finds only active objects.
    static Ref<Transform> SearchActiveTransform(GameObject& object, std::string_view name);
    /// Destroys all children.
    static void DestroyChildren(GameObject& object);
    static void SetLayerRecursively(GameObject& object, int32_t layer) { ScenodeExtensions::SetLayerRecursively(object, layer); }
    static void SetLayerRecursively(GameObject& object, std::string_view layer);
    /// Calls the function for all children, and for their children after them.
    static void WalkChildren(const GameObject& object, const std::function<void(GameObject&)>& callback);
};

namespace Game::Utils::Extends {

/// Functions for the components of an object: `ScenodeExtends::AddComponentOnce<TownName>(*hero, [&](auto name) { name->text = "Anna"; })`.
class ScenodeExtends {
public:
    template <class T> static void AddComponent(GameObject& object, auto&& setter) { setter(object.Add<T>()); }
    /// Returns the object's component T, which is added if there is none.
    template <class T>
    static Ref<T> AddComponentOnce(GameObject& object)
    {
        const Ref<T> known = object.Find<T>();
        return known ? known : object.Add<T>();
    }
    template <class T> static void AddComponentOnce(GameObject& object, auto&& setter) { setter(AddComponentOnce<T>(object)); }
    /// Destroys the component T if there is one.
    template <class T>
    static void DelComponent(GameObject& object)
    {
        if (const Ref<T> known = object.Find<T>())
            known->Destroy();
    }
    /// Passes the component to the function, or null if there is none.
    template <class T> static void GetComponent(GameObject& object, auto&& setter) { setter(object.Find<T>()); }
    template <class T> static void SetComponent(GameObject& object, auto&& setter) { setter(object.Find<T>()); }
    /// Calls the function for every active component T in the object and its children.
    template <class T>
    static void MapComponent(GameObject& object, auto&& action)
    {
        for (const Ref<T>& found : object.FindAll<T>())
            action(found);
    }
};

}
