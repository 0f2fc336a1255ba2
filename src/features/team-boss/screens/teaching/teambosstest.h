#pragma once

#include "battle/net/basenetconnection.h"

/// A tool for developers: opens a room of the team boss and requests a battle server for it.
class TeamBossTest : public M::Network::BaseNetConnection {
public:
    void buttonStar() { Start(Startbut()); }

    room::Lobby typedLobby() const override;

private:
    Routine Startbut();
    bool CreateRoom(const std::string& name);
};
