#pragma once

#include "platform/room/listener.h"

/// Tells screens when the members of the room change, such as lists of those who can be called into it.
class MemberWatch : public RoomListener {
public:
    Signal<> changed;

private:
    void OnRoomJoined() override { changed(); }
    void OnPlayerEntered(const Ptr<room::Player>&) override { changed(); }
    void OnPlayerLeft(const Ptr<room::Player>&) override { changed(); }
};
