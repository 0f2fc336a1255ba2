#pragma once

#include "battle/net/utility.h"
#include "platform/room/hall.h"
#include "platform/room/rooms.h"
#include "testing/client.h"

#include <gtest/gtest.h>

/// A second machine in the same room. Tests check on it what its player sees of the first one's fight.
class Neighbour {
public:
    explicit Neighbour(Client& client)
        : client_(client)
    {
        for (Rooms* who : { &client.world.Get<Rooms>(), &rooms }) {
            auto [line, halls] = room::ShortLine();
            hall_.Enter(std::move(halls));
            who->Connect(std::move(line), { who == &rooms ? "2" : "1" });
            Pass();
            who->JoinOrCreate("arena", { .options = { .places = 2 } });
            Pass();
        }
        EXPECT_EQ(rooms.Members().size(), 2);
        M_Utility::isNetGame = true;
    }

    /// Lets a fifth of a second pass on both machines and the room server.
    void Pass()
    {
        for (int i = 0; i < 10; ++i) {
            client_.Pass(0.02);
            world.Frame(0.02);
            hall_.Update(now_ += 0.02);
        }
    }

private:
    Client& client_;
    room::Hall hall_;
    double now_ = 0;

public:
    World world;
    Rooms& rooms = world.Get<Rooms>();
};
