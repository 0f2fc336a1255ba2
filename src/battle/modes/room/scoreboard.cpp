#include "battle/modes/room/scoreboard.h"

#include "battle/modes/room/netingamemanager.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "data/texts/language.h"
#include "platform/room/rooms.h"
#include "platform/ui/keymap.h"

DESCRIBE(M::Battle::TABResultInfo, icon, userName, heroName, killTimes, helpTimes, takeTimes, PingNumber, PingImage)
DESCRIBE(M::Battle::TABmentUIController, _Tab, Left, Right)

namespace M::Battle {

void TABResultInfo::Show(const NetPlayerInfo& info)
{
    userName->text = Escaped(info.playerName);
    heroName->text = info.heroName.empty() ? "" : Escaped(info.heroName.front());
    icon->src = info.heroURL.empty() ? "" : "icon/head/" + info.heroURL.front();
    killTimes->text = std::to_string(info.killTimes);
    helpTimes->text = std::to_string(info.helpTimes);
    takeTimes->text = std::to_string(info.diedTimes);
    // found by its number, as a player who reconnects gets a new record
    const Ptr<room::Player> player = world.Get<Rooms>().Find(info.actorNumber);
    ShowPing(player ? M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERPING, 0) : 0);
}

void TABResultInfo::ShowPing(int32_t milliseconds)
{
    const bool isLow = milliseconds <= 30, isMiddle = !isLow && milliseconds <= 60;
    PingImage->frame = isLow ? "bloodown" : isMiddle ? "bloodgold" : "bloodred";
    PingNumber->text = Language::DebugGet(isLow ? "流畅" : isMiddle ? "一般" : "卡顿"); // good, medium or bad connection
}

void TABmentUIController::OnCreate()
{
    View()->Id(ViewId);
    keyboard.SetKey({ "scoreboard", "Tab", "" });
}

/// Shows the scoreboard while the player holds the Tab key.
void TABmentUIController::OnAfterFrame()
{
    const bool isShown = NetInGameManager::Kind().IsTeamBattle() && NetInGameManager::IsValid() && keyboard.GetButton("scoreboard");
    _Tab->Shown(isShown);
    if (isShown)
        Refresh();
}

/// Fills the rows of both teams.
void TABmentUIController::Refresh()
{
    const NetInGameManager& battle = *NetInGameManager::I();
    const int32_t camp = battle.GetNetPlayerInfoCamp(NetInGameManager::MyNumber());
    std::vector<Ptr<NetPlayerInfo>> players = battle.netPlayerInfo;
    std::ranges::stable_sort(players, {}, [](const auto& info) { return info->m_station; });
    const auto fill = [&](std::vector<Ref<TABResultInfo>>& rows, bool isOwn) {
        size_t count = 0;
        for (const Ptr<NetPlayerInfo>& info : players) {
            if ((info->m_camp == camp) == isOwn && count < rows.size())
                rows[count++]->Show(*info);
        }
        for (size_t i = 0; i < rows.size(); ++i)
            rows[i]->object->Active(i < count);
    };
    fill(Left, /*isOwn=*/true);
    fill(Right, /*isOwn=*/false);
}

}
