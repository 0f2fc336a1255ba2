#pragma once

#include "battle/modes/room/netplayerinfo.h"
#include "platform/room/listener.h"
#include "platform/room/view.h"
#include "platform/ui/widgets.h"
#include "ui/framework/effects/circleimage.h"

namespace M::Battle {

/// The row of a player on the scoreboard.
class TABResultInfo : public Component {
public:
    void Show(const NetPlayerInfo& info);

private:
    void ShowPing(int32_t milliseconds);

    Ref<CircleImage> icon;
    Ref<Label> userName, heroName, killTimes, helpTimes, takeTimes, PingNumber;
    Ref<Widget> PingImage;
};

/// The scoreboard of a battle of three or five players per side. Visible while the player holds the Tab key.
class TABmentUIController : public RoomListener, public room::StateSource {
public:
    static constexpr int32_t ViewId = 995;

    void WriteState(room::StateWriter& to) override { to << ping; }
    void ReadState(room::StateReader& from) override { from >> ping; }

    int32_t ping = 999; // sent by the master, but not shown; the rows use the ping that each player publishes

private:
    void OnCreate() override;
    void OnAfterFrame() override;
    void Refresh();

    Ref<Widget> _Tab;
    std::vector<Ref<TABResultInfo>> Left, Right; // rows of the player's own team, and of the other one
};

}
