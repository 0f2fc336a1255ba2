#pragma once

#include <glm/vec3.hpp>

#include <cstdint>
#include <string>
#include <string_view>

namespace Quorl2::Walk::Net {

/// One player of a town's room, as the game server tells of them and hears of this one.
struct WalkData {
    /// What the server is told: the room's number, place, look, angles and speed. The look is that of the player's record.
    std::string Encode(int32_t room, std::string_view ride, std::string_view looks, std::string_view model) const;
    /// What it tells: "3000|1|10|0|5|0|a,b,c,d|1|0|90|0|5|Wren|12|43|0", whose later fields may be missing. Without an uid, the text was
    /// no record.
    static WalkData Decode(std::string_view text);

    /// Returns whether the two differ so much that others should hear of it.
    bool IsOutLimit(const WalkData& other) const;
    /// Takes over where and how the other one moves, and how it looks.
    void InitWithData(const WalkData& other);
    /// Goes on as it last moved.
    void Update(float seconds) { position += velocity * seconds; }

    std::string uid;
    glm::vec3 position { 0 }, rotation { 0 }; // angles in degrees
    glm::vec3 velocity { 0 }; // metres a second; never sent
    float moveSpeed = 0; // 0 stands
    std::string ride, dress; // "0" says nothing about it, an empty text is none
    std::string pet; // the model, by the number of the role
    std::string name, title, lv, vip; // empty ones say nothing
    std::string cmd; // an action, such as "C2"; then nothing else is told
    int32_t town = 0; // the room
};

}
