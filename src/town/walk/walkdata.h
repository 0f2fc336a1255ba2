#pragma once

#include <glm/vec3.hpp>

#include <cstdint>
#include <string>
#include <string_view>

namespace Quorl2::Walk::Net {

/// The position and look of a player in a town, as client and game server send them to each other.
struct WalkData {
    /// Returns the text that is sent to the server: the room's number, position, mount, clothes, model, angles and speed. Mount, clothes
    /// and model come from the parameters, not from this record.
    std::string Encode(int32_t room, std::string_view ride, std::string_view looks, std::string_view model) const;
    /// Reads a text from the server, such as "3000|1|10|0|5|0|a,b,c,d|1|0|90|0|5|Wren|12|43|0": the player's id, the town, the
    /// position, the mount, the clothes, the model, the angles, the speed, the name, the title, the level and the VIP level. The fields
    /// after the clothes may be missing. If the text is invalid, `uid` of the result is empty.
    static WalkData Decode(std::string_view text);

    /// Returns whether the two records differ so much that the new one has to be sent to the other players.
    bool IsOutLimit(const WalkData& other) const;
    /// Copies position, speed, mount and clothes from `other`.
    void InitWithData(const WalkData& other);
    /// Extrapolates the position with the last known velocity.
    void Update(float seconds) { position += velocity * seconds; }

    std::string uid;
    glm::vec3 position { 0 }, rotation { 0 }; // angles in degrees
    glm::vec3 velocity { 0 }; // in metres per second; not part of the messages
    float moveSpeed = 0; // 0 when the player stands still
    std::string ride, dress; // "0" when this record doesn't contain them; empty when the player has none
    std::string pet; // the name of the character's model, "Male" or "Girl"
    std::string name, title, lv, vip; // empty when this record doesn't contain them
    std::string cmd; // an action such as "C2"; then only `uid` is set besides
    int32_t town = 0; // the number of the town's room
};

}
