#pragma once

#include <glm/vec3.hpp>

#include <cstdint>
#include <string>
#include <string_view>

namespace Quorl2::Walk::Net {

/// A player in a town, as client and game server describe one to each other.
struct WalkData {
    /// Returns the text that is sent to the server: the room's number, place, look, angles and speed. The look is that of the player's
    /// record.
    std::string Encode(int32_t room, std::string_view ride, std::string_view looks, std::string_view model) const;
    /// Reads a text of the server: "3000|1|10|0|5|0|a,b,c,d|1|0|90|0|5|Wren|12|43|0", whose later fields may be missing. The uid stays
    /// empty if the text is no such record.
    static WalkData Decode(std::string_view text);

    /// Returns whether the two differ so much that others should hear of it.
    bool IsOutLimit(const WalkData& other) const;
    /// Takes over where and how the other one moves, and how it looks.
    void InitWithData(const WalkData& other);
    /// Moves the position on with the last known velocity.
    void Update(float seconds) { position += velocity * seconds; }

    std::string uid;
    glm::vec3 position { 0 }, rotation { 0 }; // angles in degrees
    glm::vec3 velocity { 0 }; // metres a second; never sent
    float moveSpeed = 0; // 0 stands
    std::string ride, dress; // "0": not told; empty: none
    std::string pet; // the model, by the number of the role
    std::string name, title, lv, vip; // empty ones say nothing
    std::string cmd; // an action, such as "C2"; then nothing else is told
    int32_t town = 0; // the room
};

}
