#pragma once

#include "battle/modes/room/netplayerinfo.h"
#include "core/managers.h"
#include "core/messagebus.h"
#include "platform/ui/widgets.h"

struct Base_teamboss;

namespace M::Battle {

class KillInfoTipUI;
class Player;
class RoleInfo;
class TeamBossUIController;

/// One other player in a room battle: their heroes, an order that they have given, and how long they are still out.
class NetRoleInfo : public Component {
public:
    /// `actor` below 1 is nobody.
    void Bind(int32_t actor, const std::vector<int32_t>& heroes);
    void Update();
    /// Shows an order for some seconds.
    void ShowOrder(const std::string& text, const std::string& icon);
    /// Moves the orders on top of the panel, where they need no space of their own.
    void ShowOrdersOnTop();
    /// Shows the seconds until the player's hero comes back. 0 hides them.
    void ShowCountdown(int32_t seconds);

    int32_t positionId = 0; // the place in the camp; 10 more for the other camp
    int32_t actorNumber = -1;
    bool isMate = false; // shows how good the connection is instead of the energy

private:
    Ref<Player> HeroOf(const RoleInfo& panel) const;
    void Fill(RoleInfo& panel) const;
    void PutFighterFirst();
    void HideOrder();

    Ref<Widget> heroes;
    Ref<RoleInfo> currentRoleInfo;
    std::vector<Ref<RoleInfo>> roleInfos; // the others that wait for their turn
    Ref<Widget> tip, dieTime, signal;
    Ref<Label> tipText, dieText;
    Ref<Image> tipImage;
};

/// Who beat whom. Each such notice moves through three places: it waits above, stands in the middle, and goes below before it leaves.
class KillTipObject : public Component {
public:
    enum class Place : uint8_t { Next, Now, Last, Gone };

    void Init(const std::string& kill, const std::string& beKill);
    void MoveTo(Place place);

private:
    Ref<Label> Kill, BeKill;
    Ref<Image> TipImage;
};

/// What a battle in a room adds to the interface: the other players, the camps' scores, orders, and who beat whom.
class NetInGameUIManager : public BaseINetSingleton<NetInGameUIManager> {
public:
    static constexpr int32_t ViewId = 997;
    static constexpr int Order = 2001; // after the rest of the interface

    /// Shows what belongs to this kind of battle.
    void Initialize();
    /// The seconds until the fight begins.
    void UpdateBeginCD(int32_t times);
    void ShowRanking(const Base_teamboss& boss);
    void UpdateRanking(const std::vector<std::string>& ranking);
    void ShowKillCount(int32_t count);

    void RumqRPC_SetPlayerUIInfo(Ptr<room::Player> player, std::vector<int32_t> playerViewID);
    void RumqRPC_SetOrder(std::string order, Ptr<room::Player> player);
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
    /// Null for a player who has none here.
    Ref<NetRoleInfo> PanelOf(const Ptr<room::Player>& player);
    void PlaceOpponents();
    void ShowScores();
    void OnShowKillerInfo(const Message& message);
    void OnShowResurrectionTime(const Message& message);
    void ShowKills();
    void SendOrder(const std::string& order);
    void SetHelp() { SendOrder("救命!"); }
    void SetPunching() { SendOrder("冲啊!"); }
    void SetRetreat() { SendOrder("撤退!"); }
    void HideBeginCD();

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

/// On a battle server, which has no interface: passes on where blows have landed.
class NetInGameUIManager_Server : public RoomListener {
private:
    void OnCreate() override;
    void OnHitNumber(const Message& message);
};

}
