#pragma once

#include "platform/room/listener.h"

/// Emits a signal when the members of the player's room change. Lists of players who can be invited use it, for example.
class MemberWatch : public RoomListener {
public:
    Signal<> changed;

private:
    void OnRoomJoined() override { changed(); }
    void OnPlayerEntered(const Ptr<room::Player>&) override { changed(); }
    void OnPlayerLeft(const Ptr<room::Player>&) override { changed(); }
};
