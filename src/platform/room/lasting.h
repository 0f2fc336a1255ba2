#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <string>
#include <vector>

// Lasting messages are buffered calls, and objects that are created or removed (see message::IsLasting). They reach all members of a room:
// also those who enter later, and those whose connection is lost at that time.

namespace room {

/// The lasting messages of a room that are sent to members who enter later.
class KeptMessages {
public:
    static constexpr size_t Most = 20000, MostBytes = 2 << 20;
    static constexpr size_t MostOfMember = 1000, MostBytesOfMember = 64 << 10; // for a member who isn't the master
    /// How many bytes the members may have stored together while the room waits for its battle server. A new member is sent all of them,
    /// and may pass through many rooms of cheats while searching. So the limit is low enough for the bandwidth to recover between two
    /// rooms. The master has as much again, so that the others can't use it up.
    static constexpr size_t MostBytesOfWaiting = 4 << 10;

    struct Kept {
        int32_t sender; // the member's number, or 0 for what belongs to the room
        int32_t view;
        std::string message;
    };

    /// Stores a message, and returns whether the room had space for it. A player who exceeds the limit for one member is cut off. Battle
    /// servers have no such limit, because their players cause what they send. `isWaiting` means that no battle server leads the room yet.
    bool Add(Kept kept, bool isMasters, bool isWaiting);
    /// Deletes some of the messages.
    void Remove(const std::function<bool(const Kept&)>& which);
    const std::vector<Kept>& All() const { return kept_; }

private:
    std::vector<Kept> kept_;
    size_t bytes_ = 0;
};

/// The lasting messages that one member hasn't confirmed yet. A member who returns after a lost connection is sent them again.
class UnheardMessages {
public:
    void Add(const std::string& message);
    /// Forgets the messages that the member has received. `heard` is their number since the member entered.
    void Confirm(uint32_t heard);
    /// Returns the number of messages that the member has confirmed.
    uint32_t Heard() const { return heard_; }
    bool AreTooMany() const { return bytes_ > MostBytes; }
    const std::deque<std::string>& All() const { return messages_; }

private:
    static constexpr size_t MostBytes = 4 << 20;

    std::deque<std::string> messages_;
    size_t bytes_ = 0;
    uint32_t heard_ = 0;
};

}
