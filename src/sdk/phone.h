#pragma once

#include "platform/data.h"

#include <stdexcept>

class World;

/// What runs beside the game on a phone: the publisher's SDK and the device utility. The game calls static methods
/// of classes by name, with numbers and texts. Answers that take a while come back as a text for an operation of a
/// scene object.
class Phone {
public:
    /// There is no such class or method here.
    struct Missing : std::runtime_error {
        using runtime_error::runtime_error;
    };

    virtual ~Phone() = default;
    virtual std::string Call(std::string_view type, std::string_view method, const json::array& arguments) = 0;

    /// The one of the running world. A desktop has a device but no publisher's SDK.
    static Phone& Here();
    /// Replaces the one that `Here` returns, such as in a test.
    static void Use(std::unique_ptr<Phone> phone);

    /// Calls the operation on whichever component of that object has it, at the start of the next frame. May be
    /// called by any thread that the world outlives.
    static void Answer(World& world, std::string object, std::string operation, std::string text);
};
