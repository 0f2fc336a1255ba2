#pragma once

#include "core/uservo.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "platform/room/network.h"
#include "platform/room/rooms.h"
#include "testing/ports.h"
#include "ui/common/heroes/formation.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <thread>

/// The fixture for tests of players in rooms. One player has all screens, and the other only a connection to the rooms.
class RoomTest : public PortsTest {
protected:
    /// Logs in as "known", and opens the main screen.
    void GoToTown()
    {
        client.SignIn("known");
        ASSERT_TRUE(client.Connect());
        Enter("known");
        DataPort::user->data->lv = 50; // unlocks all halls
        UserVO::uid = client.game.Find("known").Uid();
        UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
        client.Pass(1);
    }

    void ConnectOther(const std::string& account) { Connect(other, account); }
    /// Connects a player's rooms to the room server, with this account.
    void Connect(Rooms& of, const std::string& account)
    {
        const json::object login = client.servers.accounts.LogIn(account, "secret");
        const std::string uid = std::to_string(client.game.Find(account).Uid());
        of.Connect(room::Dial({ "127.0.0.1", client.servers.rooms.RoomPort(), client.servers.rooms.Certificate() }),
            { uid,
                { { "openid", json::value_to<std::string>(login.at("uid")) },
                    { "sessionkey", json::value_to<std::string>(login.at("sessionkey")) }, { "zoneid", "1" } } });
        ASSERT_TRUE(Both([&] { return of.IsConnected(); }));
    }

    /// Runs the frames of all clients in real time, until the condition is true or the time is over.
    bool Both(const std::function<bool()>& condition, double seconds = 10)
    {
        for (double left = seconds; left > 0 && !condition(); left -= 0.002) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            client.Pass(0.002, 0.002);
            elsewhere.Frame(0.002);
            faraway.Frame(0.002);
        }
        return condition();
    }
    /// Lets many seconds pass at once for the player with all screens. The room server has its own clock, and clients leave a server that
    /// is silent for 15 seconds, so it gets moments in which to answer.
    void PassInRoom(double seconds)
    {
        constexpr double most = 5;
        for (; seconds > 0; seconds -= most) {
            client.Pass(std::min(seconds, most));
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
    }
    /// Waits until both players see each other in their room. Returns whether they do.
    bool AreTogether()
    {
        return Both([&] { return mine.Members().size() == 2 && other.Members().size() == 2; });
    }

    /// Lets the other player enter the room and then lose the connection.
    void HoldAPlace()
    {
        room_ = mine.Current()->name;
        ConnectOther("anna");
        other.Join(room_);
        ASSERT_TRUE(AreTogether());
        other.Disconnect(Leaving::ToComeBack);
        ASSERT_TRUE(Both([&] { return mine.Members().back()->isAway; }));
        Both([] { return false; }, 1); // until the page shows it
    }
    /// Clicks the button for removing a member on each card that has one.
    void SendAway()
    {
        for (const Ref<FormationPVPCard>& card : client.ui->object->FindAll<FormationPVPCard>())
            if (card->Data() && card->Data()->showClose)
                card->close();
        Both([&] { return mine.Members().size() == 1; }, 1);
    }
    /// Lets the other player try to enter the room again. Returns whether that worked.
    bool ComesBack()
    {
        ConnectOther("anna");
        other.Join(room_);
        return Both([&] { return other.IsInRoom(); }, 1);
    }

    Rooms& mine = client.world.Get<Rooms>();
    World elsewhere, faraway;
    Rooms &other = elsewhere.Get<Rooms>(), &third = faraway.Get<Rooms>();

private:
    std::string room_;
};
