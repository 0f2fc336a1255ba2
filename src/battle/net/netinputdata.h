#pragma once

#include "platform/room/value.h"

#include <variant>

/// A change of a button or axis, packed into a number: a float for an axis, an integer for a button. The number is sign * (|value| + type *
/// 1000 + code * 10000), where the code stands for the name of the button or axis. The class is also a record of type 'A' with a fixed
/// layout, which the room server can transfer but nobody sends.
class NetInputData {
public:
    static constexpr uint8_t TypeCode = 'A';
    enum Type : int32_t { Axis, AxisRaw, Button };

    struct InputDataStruct {
        std::string name; // empty for an unknown code
        int32_t type = 0;
        int32_t valueInt = 0;
        float valueFloat = 0;
    };

    /// The first two functions pack the change of a button or axis into a number, and the next two unpack it.
    static float DecodingInput(std::string_view name, int32_t type, float value);
    static int32_t DecodingInput(std::string_view name, int32_t type, int32_t value);
    /// Returns an empty change for invalid numbers, such as NaN.
    static InputDataStruct DecodingInput(float value);
    static InputDataStruct DecodingInput(int32_t value);
    /// Returns the code of a name, or 255 for an unknown one.
    static uint8_t DecodingInput(std::string_view name);
    /// Returns the name that belongs to a code, or an empty text.
    static std::string DecodingInput(uint8_t code);

    room::Record Serialize() const;
    /// Throws if the record has another type or length.
    static NetInputData Deserialize(const room::Record& from);

    int16_t inputButtonName = 0;
    float cAxis = 0, cAxisRaw = 0;
    int16_t cButton = 0;
    float pAxis = 0, pAxisRaw = 0;
    int16_t pButton = 0;
};

/// The movement of a fighter as a record of type 'B'. Nobody sends it, as movement is sent by views as state.
class NetPlayerData {
public:
    static constexpr uint8_t TypeCode = 'B';

    room::Record Serialize() const;
    static NetPlayerData Deserialize(const room::Record& from);

    float gw = 0, speed = 0;
    float scale1 = 0, scale2 = 0, scale3 = 0;
    float position1 = 0, position2 = 0, position3 = 0;
    float rotation1 = 0, rotation2 = 0, rotation3 = 0, rotation4 = 0;
    float velocity1 = 0, velocity2 = 0, velocity3 = 0;
};

/// The arguments of the call that plays a clip, packed into one record.
class RumqRPC_PlayAnimationData {
public:
    /// The name of the clip is sent as its number in room::sharedNames. An unknown name arrives as an empty text.
    std::string Serialize() const;
    /// Throws if the record has a wrong length.
    static RumqRPC_PlayAnimationData Deserialize(std::string_view bytes);

    std::string clipName;
    float blendingTime = 0, normalizedTime = 0;
    bool mirror = false;
};
