#pragma once

#include "core/uservo.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "platform/room/network.h"
#include "platform/room/rooms.h"
#include "testing/ports.h"
#include "ui/common/heroes/formation.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <thread>

/// For tests of how players meet: one has all screens, the other has only a line to the rooms.
class RoomTest : public PortsTest {
protected:
    /// "known", in town and connected.
    void GoToTown()
    {
        client.SignIn("known");
        ASSERT_TRUE(client.Connect());
        Enter("known");
        DataPort::user->data->lv = 50; // all halls are open
        UserVO::uid = client.game.Find("known").Uid();
        UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
        client.Pass(1);
    }

    void ConnectOther(const std::string& account) { Connect(other, account); }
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

    /// All clients go on, the game's time with the clock.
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
    bool AreTogether()
    {
        return Both([&] { return mine.Members().size() == 2 && other.Members().size() == 2; });
    }

    /// The other player enters the room and cuts the line.
    void HoldAPlace()
    {
        room_ = mine.Current()->name;
        ConnectOther("anna");
        other.Join(room_);
        ASSERT_TRUE(AreTogether());
        other.Disconnect(Leaving::ToComeBack);
        ASSERT_TRUE(Both([&] { return mine.Members().back()->isAway; }));
        Both([] { return false; }, 1); // the page shows it
    }
    /// Presses the mark of each member who can be sent away.
    void SendAway()
    {
        for (const Ref<FormationPVPCard>& card : client.ui->object->FindAll<FormationPVPCard>())
            if (card->Data() && card->Data()->showClose)
                card->close();
        Both([&] { return mine.Members().size() == 1; }, 1);
    }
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
