#pragma once

#include "features/rooms/model/basenetconnection.h"

/// For developers: opens a room of the team boss and has a battle server started for it.
class TeamBossTest : public M::Network::BaseNetConnection {
public:
    void buttonStar() { Start(Startbut()); }

    room::Lobby typedLobby() const override;

private:
    Routine Startbut();
    bool CreateRoom(const std::string& name);
};
