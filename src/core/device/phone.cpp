#include "core/device/phone.h"

#include "core/device/desktop.h"
#include "core/theworld.h"

#include <fmt/format.h>

namespace {

struct Slot {
    explicit Slot(World&) { }
    std::unique_ptr<Phone> phone = std::make_unique<Desktop>();
};

/// Calls a function of any component of the named object.
void Tell(World& world, const std::string& object, const std::string& operation, const std::string& text)
{
    const Ref<GameObject> listener = world.Find(object);
    if (!listener)
        throw std::runtime_error(fmt::format("nobody is there to hear {}.{}", object, operation));
    for (const Ref<Component>& component : listener->FindAll<Component>())
        if (Class::Of(*component).FindOperation(operation))
            return Call(*component, operation, { json::value(text) });
    throw std::runtime_error(fmt::format("{} has no operation {}", object, operation));
}

}

Phone& Phone::Here() { return *TheWorld().Get<Slot>().phone; }

void Phone::Use(std::unique_ptr<Phone> phone) { TheWorld().Get<Slot>().phone = std::move(phone); }

void Phone::Answer(World& world, std::string object, std::string operation, std::string text)
{
    world.inbox.Put([&world, object = std::move(object), operation = std::move(operation), text = std::move(text)] {
        Tell(world, object, operation, text);
    });
}
