/*
 * Adds the parts that an object lacks for falling: a small sphere as its collider, and a free
 * body.
 */
#include "battle/actors/things/falling.h"

#include "core/constutility.h"
#include "core/scene/layermask.h"
#include "platform/world.h"

namespace M::Battle {

Ref<bodies::FreeBody> FallingBody(GameObject& object)
{
    // An object with a collider of its own keeps it, and its layer isn't registered for contact
    // here.
    if (!object.Find<bodies::Collider>()) {
        const auto layer = [](std::string_view name) { return bodies::Layer(LayerMask::NameToLayer(name)); };
        const Ref<bodies::Collider> shape = object.Add<bodies::Collider>();
        shape->shape = bodies::Shape::Sphere(0.2f);
        // Raised by its radius, so the sphere's lowest point is the object's origin.
        shape->centre = { 0, 0.2f, 0 };
        shape->layer = layer(ConstUtility::LayerTopFX);
        shape->Moved();
        object.world.Get<bodies::Space>().table.Touch(shape->layer, { layer(ConstUtility::LayerGround), layer(ConstUtility::LayerWall) });
    }
    const Ref<bodies::FreeBody> known = object.Find<bodies::FreeBody>();
    return known ? known : object.Add<bodies::FreeBody>();
}

}
