/*
 * Helpers that change, copy or search an object and the tree below it. Setting a layer by name
 * looks up its number, checks it, and then reaches the children through WalkChildren.
 */
#include "core/scene/scenodeextensions.h"

#include "core/scene/extensions.h"
#include "core/scene/layermask.h"
#include "platform/world.h"

#include <fmt/format.h>

void ScenodeExtensions::SetLayerRecursively(GameObject& object, int32_t layer)
{
    // Checked before the conversion to uint8_t, which would turn 256 into layer 0, and before any
    // object is changed.
    if (layer < 0 || layer > 31)
        throw std::out_of_range(fmt::format("{} is no layer", layer));
    object.layer = uint8_t(layer);
    KilnpartExtensions::WalkChildren(object, [layer](GameObject& below) { below.layer = uint8_t(layer); });
}

// Showing sets the scale to 1, whatever it was before hiding.
void ScenodeExtensions::visableScale(const GameObject& object, bool isShow) { TransformExtensions::SetLocalScaleX(object, isShow ? 1 : 0); }
bool ScenodeExtensions::GetVisableScale(const GameObject& object) { return TransformExtensions::LocalScale(object).x != 0; }

Ref<Component> KilnpartExtensions::CopyComponent(Component& original, GameObject& destination)
{
    const Class& type = Class::Of(original);
    const Ref<Component> copy = destination.Add(type);
    for (const Field* field : type.AllFields()) {
        if (!field->type->copy)
            continue; // event handlers aren't copied, because they belong to the original object
        // `owner->self` gives the part of the component that the field belongs to. The calls are
        // nested so that the source and the target are both available while the value is copied.
        field->View(field->owner->self(original),
            [&](const void* source) { field->Edit(field->owner->self(*copy), [&](void* target) { field->type->copy(target, source); }); });
    }
    return copy;
}

Ref<GameObject> KilnpartExtensions::InstantiateChild(GameObject& templet, GameObject& parent) { return parent.world.Copy(templet, parent); }

Ref<Transform> KilnpartExtensions::SearchTransform(GameObject& object, std::string_view name)
{
    return TransformExtensions::SearchComponent<Transform>(object, name, Look::Everywhere);
}

Ref<Transform> KilnpartExtensions::SearchActiveTransform(GameObject& object, std::string_view name)
{
    return TransformExtensions::SearchComponent<Transform>(object, name);
}

void KilnpartExtensions::DestroyChildren(GameObject& object) { TransformExtensions::Clear(object); }

void KilnpartExtensions::SetLayerRecursively(GameObject& object, std::string_view layer)
{
    // An unknown name gives -1, which the called method rejects with std::out_of_range.
    ScenodeExtensions::SetLayerRecursively(object, LayerMask::NameToLayer(layer));
}

// Doesn't pass `object` itself, so callers must handle it themselves. If it has the children A and
// C, and A has the child B, the order is A, B, C.
void KilnpartExtensions::WalkChildren(const GameObject& object, const std::function<void(GameObject&)>& callback)
{
    // The count is read again in each pass, so the callback may change the number of children.
    for (size_t i = 0; i < object.transform->ChildCount(); ++i) {
        const Ref<GameObject> child = object.transform->Child(i);
        callback(*child);
        WalkChildren(*child, callback);
    }
}
