#pragma once

#include "platform/data.h"

#include <stdexcept>

class World;

/// The native services of the device: the publisher's SDK and the device utility. The game calls static methods of their classes by name,
/// with numbers and texts as arguments. Results that take a while are passed as text to a function of a scene object.
class Phone {
public:
    /// Thrown if the device has no such class or method.
    struct Missing : std::runtime_error {
        using runtime_error::runtime_error;
    };

    virtual ~Phone() = default;
    virtual std::string Call(std::string_view type, std::string_view method, const json::array& arguments) = 0;

    /// Returns the instance for the running world. A desktop has a device, but no publisher's SDK.
    static Phone& Here();
    /// Replaces the instance that `Here` returns, for example in a test.
    static void Use(std::unique_ptr<Phone> phone);

    /// Calls a function of any component of the named object, at the beginning of the next frame. Can be called from any thread, as long as
    /// the world exists.
    static void Answer(World& world, std::string object, std::string operation, std::string text);
};
