#pragma once

#include "battle/modes/room/netplayerinfo.h"
#include "core/managers.h"
#include "core/messagebus.h"
#include "platform/ui/widgets.h"

#include <deque>

struct Base_teamboss;

namespace M::Battle {

class KillInfoTipUI;
class Player;
class RoleInfo;
class TeamBossUIController;

/// The panel of another player in a room: the player's heroes, the last order that the player has sent, and the seconds until the hero is
/// revived.
class NetRoleInfo : public Component {
public:
    /// Assigns the panel to a player. `heroes` are the view ids of the player's heroes; the first one gets the large panel. If `actor`
    /// is below 1, the panel is free.
    void Bind(int32_t actor, const std::vector<int32_t>& heroes);
    /// Shows the state of the player's heroes, and the quality of the connection by a coloured mark.
    void Update();
    /// Shows an order for some seconds.
    void ShowOrder(const std::string& text, const std::string& icon);
    /// Shows orders over the panel instead of beside it, to save space.
    void ShowOrdersOnTop();
    /// Shows the seconds until the player's hero is revived. 0 hides the number.
    void ShowCountdown(int32_t seconds);

    int32_t positionId = 0; // position in the camp of the player whom the panel shows; 10 is added for opponents in a duel
    int32_t actorNumber = -1;
    bool isMate = false; // true: shows the quality of the player's connection instead of the hero's energy

private:
    Ref<Player> HeroOf(const RoleInfo& panel) const;
    void Fill(RoleInfo& panel) const;
    void PutFighterFirst();
    void HideOrder();
    void HideCountdown();

    Ref<Widget> heroes;
    Ref<RoleInfo> currentRoleInfo;
    std::vector<Ref<RoleInfo>> roleInfos; // small panels of the heroes who aren't on the field
    Ref<Widget> tip, dieTime, signal;
    Ref<Label> tipText, dieText;
    Ref<Image> tipImage;
};

/// A notice of who has killed whom. It moves through three places: first above, then in the middle, then below, before it disappears.
class KillTipObject : public Component {
public:
    enum class Place : uint8_t { Next, Now, Last, Gone };

    /// Sets the names of the killer and of the dead player, and lets the notice appear.
    void Init(const std::string& kill, const std::string& beKill);
    void MoveTo(Place place);

private:
    Ref<Label> Kill, BeKill;
    Ref<Image> TipImage;
};

/// Additions to the user interface for battles in rooms: the panels of the other players, the scores of the camps, orders, and notices of
/// deaths.
class NetInGameUIManager : public BaseINetSingleton<NetInGameUIManager> {
public:
    static constexpr int32_t ViewId = 997;
    static constexpr int Order = 2001; // runs after the rest of the user interface

    /// Shows the widgets that this kind of battle needs.
    void Initialize();
    /// Shows the seconds until the fight begins.
    void UpdateBeginCD(int32_t times);
    /// Shows the goal of the battle and, if this boss has one, the ranking of the players.
    void ShowRanking(const Base_teamboss& boss);
    /// Each entry holds a player's number and result, separated by a comma.
    void UpdateRanking(const std::vector<std::string>& ranking);
    void ShowKillCount(int32_t count);
    /// Fades out together with the rest of the interface, after the fight is over.
    void FadeOut();

    /// Remote call: assigns a player's heroes to the player's panel.
    void RumqRPC_SetPlayerUIInfo(Ptr<room::Player> player, std::vector<int32_t> playerViewID);
    /// Remote call: shows an order, such as "Retreat!", on the panel of the player who has sent it.
    void RumqRPC_SetOrder(std::string order, Ptr<room::Player> player);
    /// Remote call: shows the damage of a hit as a number, in red if the own side was struck.
    void RumqRPC_OnHitNumber(bool miss, glm::vec3 position, bool crit, int32_t hurt, bool isMagic, int32_t hurtCamp);

    int32_t maxScore = 30;

private:
    struct Notice {
        std::string killer, died;
    };

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnAfterFrame() override;

    std::vector<Ref<NetRoleInfo>>& Panels();
    /// The panel of this player, or null.
    Ref<NetRoleInfo> PanelOf(const Ptr<room::Player>& player);
    void PlaceOpponents();
    void ShowScores();
    void OnShowKillerInfo(const Message& message);
    void OnShowResurrectionTime(const Message& message);
    void ShowKills();
    void SendOrder(const std::string& order);
    void SetHelp() { SendOrder("救命!"); } // help!
    void SetPunching() { SendOrder("冲啊!"); } // charge!
    void SetRetreat() { SendOrder("撤退!"); } // retreat!
    void HideBeginCD();
    void HideCountdown();

    Ref<Widget> pvpUI, opponents, teamUI, pveUI, ordersUI, beginCD, dieTime, killTip;
    std::vector<Ref<NetRoleInfo>> pvpNetRoleInfo, pveNetRoleInfo;
    Ref<NetRoleInfo> own;
    Ref<Label> left_Score, right_Score, pve_score, beginText, dieText;
    Ref<KillInfoTipUI> killInfoUI;
    Ref<TeamBossUIController> teamBossUIController;
    std::deque<Notice> notices_;
    Ref<KillTipObject> nextKill_, nowKill_, lastKill_;
    float killShowCD_ = 0;
};

/// Replaces NetInGameUIManager on a battle server, which has no user interface. Sends the positions and damage of blows to the players.
class NetInGameUIManager_Server : public RoomListener {
private:
    void OnCreate() override;
    void OnHitNumber(const Message& message);
};

}
