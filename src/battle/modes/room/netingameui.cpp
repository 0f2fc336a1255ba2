#include "battle/modes/room/netingameui.h"

#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/moves/messages.h"
#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "battle/hud/ingamecombomanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/roleinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/teamboss.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "data/dungeons/challengerows.h"
#include "data/texts/language.h"
#include "platform/room/rooms.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"

#include <ranges>

DESCRIBE(M::Battle::NetRoleInfo, positionId, isMate, heroes, currentRoleInfo, roleInfos, tip, dieTime, signal, tipText, dieText, tipImage,
    HideOrder, HideCountdown)
DESCRIBE(M::Battle::NetInGameUIManager, pvpUI, opponents, teamUI, pveUI, ordersUI, beginCD, dieTime, pvpNetRoleInfo, pveNetRoleInfo, own,
    left_Score, right_Score, pve_score, beginText, dieText, killTip, killInfoUI, teamBossUIController, SetHelp, SetPunching, SetRetreat,
    HideBeginCD, HideCountdown)
DESCRIBE(M::Battle::KillTipObject, Kill, BeKill, TipImage)
DESCRIBE(M::Battle::NetInGameUIManager_Server)
REMOTE(M::Battle::NetInGameUIManager, RumqRPC_SetPlayerUIInfo, Anyone, Ptr<room::Player>, std::vector<int32_t>)
REMOTE(M::Battle::NetInGameUIManager, RumqRPC_SetOrder, Anyone, std::string, Ptr<room::Player>)
REMOTE(M::Battle::NetInGameUIManager, RumqRPC_OnHitNumber, Master, bool, glm::vec3, bool, int32_t, bool, int32_t)

namespace M::Battle {

// NetRoleInfo: the panel of one player

void NetRoleInfo::Bind(int32_t actor, const std::vector<int32_t>& ids)
{
    actorNumber = actor;
    currentRoleInfo->roleIndex = ids.empty() ? 0 : ids.front();
    for (size_t i = 0; i < roleInfos.size(); ++i)
        roleInfos[i]->roleIndex = i + 1 < ids.size() ? ids[i + 1] : 0;
}

/// Returns the hero on a panel. Null if it doesn't belong to the panel's player: players send the list of their heroes themselves, and
/// could name those of others to hide their own.
Ref<Player> NetRoleInfo::HeroOf(const RoleInfo& panel) const
{
    const Ref<RoomView> view = panel.roleIndex > 0 ? M_Utility::FindRoomnetView(panel.roleIndex) : nullptr;
    const Ref<Player> hero = view ? view->object->Find<Player>() : nullptr;
    return hero && hero->netOwnerID() == actorNumber ? hero : nullptr;
}

/// Moves the hero who is on the field to the large panel, and the others to the next ones.
void NetRoleInfo::PutFighterFirst()
{
    std::vector<Ref<RoleInfo>> panels { currentRoleInfo };
    std::ranges::copy(roleInfos, std::back_inserter(panels));
    const auto fighter = std::ranges::find_if(panels, [this](const Ref<RoleInfo>& panel) {
        const Ref<Player> hero = HeroOf(*panel);
        return hero && !hero->IsDied() && hero->object->Active();
    });
    if (fighter == panels.end())
        return;
    std::vector<int32_t> order;
    for (const Ref<RoleInfo>& panel : panels)
        order.push_back(panel->roleIndex);
    std::ranges::rotate(order, order.begin() + (fighter - panels.begin()));
    for (size_t i = 0; i < panels.size(); ++i)
        panels[i]->roleIndex = order[i];
}

/// Shows a hero on one of the panels, or hides the panel if there is none for it.
void NetRoleInfo::Fill(RoleInfo& panel) const
{
    const Ref<Player> hero = HeroOf(panel);
    const bool isKnown = hero && hero->characterInfo;
    panel.Show(isKnown);
    if (!isKnown)
        return;
    if (std::exchange(panel.preRoleIndex, panel.roleIndex) != panel.roleIndex)
        panel.ShowFighter(*hero);
    panel.ShowValues(*hero);
    panel.ShowDead(hero->IsDied());
    panel.ShowCover(0);
}

void NetRoleInfo::Update()
{
    const Ptr<room::Player> player = world.Get<Rooms>().Find(actorNumber);
    const bool isFilm = InGameUIManager::IsValid() && InGameUIManager::I()->IsFilm();
    heroes->Shown(bool(player) && !player->isMe && !isFilm); // the user interface already shows the player's own heroes elsewhere
    if (!player || player->isMe)
        return;
    PutFighterFirst();
    Fill(*currentRoleInfo);
    for (const Ref<RoleInfo>& panel : roleInfos)
        Fill(*panel);
    signal->Shown(isMate);
    const int32_t ping = M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERPING, 0);
    signal->frame = ping > 0 && ping <= 50 ? "bloodown" : ping > 50 && ping <= 100 ? "bloodgold" : "bloodred";
}

void NetRoleInfo::ShowOrder(const std::string& text, const std::string& icon)
{
    tip->Shown(true);
    tipText->text = text;
    tipImage->src = icon;
    CancelLater("HideOrder");
    Later(3, "HideOrder");
}

void NetRoleInfo::HideOrder() { tip->Shown(false); }

void NetRoleInfo::ShowOrdersOnTop()
{
    object->Find<Widget>()->flow = layout::Flow::Layer;
    tip->at = layout::Anchor::Read("bottom right");
}

void NetRoleInfo::ShowCountdown(int32_t seconds)
{
    dieTime->Shown(seconds > 0);
    dieText->text = std::to_string(seconds);
    CancelLater("HideCountdown");
    Later(2.5, "HideCountdown"); // hides it even if the connection is lost before its end
}

void NetRoleInfo::HideCountdown() { dieTime->Shown(false); }

// NetInGameUIManager

void NetInGameUIManager::OnCreate()
{
    if (CheckInstance())
        View()->Id(ViewId);
}

void NetInGameUIManager::OnEnable()
{
    MessageBus::AddListener(ConstUtility::MESSAGESHOWKILLERINFO, *this, &NetInGameUIManager::OnShowKillerInfo);
    MessageBus::AddListener(ConstUtility::MESSAGESHOWRESURRECTIONTIME, *this, &NetInGameUIManager::OnShowResurrectionTime);
}

void NetInGameUIManager::OnDisable()
{
    MessageBus::RemoveListener(ConstUtility::MESSAGESHOWKILLERINFO, *this, &NetInGameUIManager::OnShowKillerInfo);
    MessageBus::RemoveListener(ConstUtility::MESSAGESHOWRESURRECTIONTIME, *this, &NetInGameUIManager::OnShowResurrectionTime);
}

void NetInGameUIManager::Initialize()
{
    const RoomBattleKind& kind = NetInGameManager::Kind();
    pvpUI->Shown(!kind.hasReturns);
    teamUI->Shown(kind.IsTeamBattle());
    pveUI->Shown(kind.IsTogether());
    if (kind.hasReturns && InGameUIManager::IsValid())
        InGameUIManager::I()->ShiftBuffs(410); // makes room for the panels of comrades below that of the hero
}

/// Returns the panels for the other players that this kind of battle uses.
std::vector<Ref<NetRoleInfo>>& NetInGameUIManager::Panels()
{
    return NetInGameManager::Kind().hasReturns ? pveNetRoleInfo : pvpNetRoleInfo;
}

Ref<NetRoleInfo> NetInGameUIManager::PanelOf(const Ptr<room::Player>& player)
{
    if (player->isMe)
        return own;
    const bool isDuel = !NetInGameManager::Kind().hasReturns;
    const bool isMate = M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERCAMP, 0)
        == M_Utility::GetNetPlayerProperties(ConstUtility::NETPLAYERCAMP, 0);
    if (!isMate && NetInGameManager::Kind().IsTeamBattle())
        return nullptr;
    // In a duel, the panels of opponents are numbered from 10.
    const int32_t key = M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERPOSITION, 0) + (isMate || !isDuel ? 0 : 10);
    const auto found = std::ranges::find(Panels(), key, [](const Ref<NetRoleInfo>& panel) { return panel->positionId; });
    return found == Panels().end() ? nullptr : *found;
}

// If a player has sent the list, the roster is used instead, as the player could send a false list to hide the state of the heroes.
void NetInGameUIManager::RumqRPC_SetPlayerUIInfo(Ptr<room::Player> player, std::vector<int32_t> playerViewID)
{
    const Ptr<room::Player>& from = world.Get<Rooms>().Caller();
    const bool isMasters = !from || from == world.Get<Rooms>().Master();
    if (!player || (!isMasters && from != player))
        return;
    const Ref<NetInGameManager> battle = NetInGameManager::I();
    if (const auto known = !isMasters && battle ? battle->netRoomPlayers.GetPlayerInfo(player->number) : nullptr) {
        playerViewID.clear();
        std::ranges::transform(known->players, std::back_inserter(playerViewID), [](const auto& hero) { return hero->viewId; });
    }
    if (const Ref<NetRoleInfo> panel = PanelOf(player))
        panel->Bind(player->number, playerViewID);
    PlaceOpponents();
}

/// Places the panels of the opponents. A single one is at the top, opposite the player's own hero. Several would cover the fight there, so
/// they are shown smaller, below the minimap.
void NetInGameUIManager::PlaceOpponents()
{
    // Returns whether the panel shows an opponent. Their positions are numbered from 11.
    const auto isOpponent = [](const Ref<NetRoleInfo>& panel) { return panel->positionId > 10 && panel->actorNumber > 0; };
    if (std::ranges::count_if(pvpNetRoleInfo, isOpponent) < 2)
        return;
    opponents->at = layout::Anchor::Read("top right");
    opponents->w = 412;
    opponents->h = 292;
    opponents->x = -70;
    opponents->y = 182;
    opponents->scale = glm::vec2(0.6f);
    for (const Ref<NetRoleInfo>& panel : pvpNetRoleInfo | std::views::filter(isOpponent))
        panel->ShowOrdersOnTop(); // orders below the panels would overlap with the skill buttons
    if (InGameComboManager::IsValid())
        InGameComboManager::I()->PlaceAt(290); // beside these panels
}

// Updates in each frame

/// Updates the scores, the players' panels and the notices of deaths. Hides all of them when the battle's result is shown.
void NetInGameUIManager::OnAfterFrame()
{
    const Ref<NetInGameManager> battle = NetInGameManager::I();
    if (!battle)
        return;
    const bool isOver = battle->states.CurrentStateNo() == InGameManager::State::GAME_OVER;
    if (isOver && !(InGameUIManager::IsValid() && InGameUIManager::I()->ShowsMainUI()))
        return object->Active(false); // the result replaces it, even if the player has already left the room
    if (!world.Get<Rooms>().IsInRoom())
        return;
    ShowScores();
    for (const Ref<NetRoleInfo>& panel : Panels())
        panel->Update();
    const Ref<InGameUIManager> ui = InGameUIManager::IsValid() ? InGameUIManager::I() : nullptr;
    const bool isFilm = ui && ui->IsFilm(); // for example the entrance of a boss
    pveUI->alpha = isFilm ? 0 : 1;
    ordersUI->Shown(!isFilm && !world.Get<Rooms>().IsOffline()); // offline the others are robots, which ignore orders
    ShowKills();
}

void NetInGameUIManager::FadeOut() { world.tweens.To(*object->Find<Widget>(), &Widget::alpha, 0, 0.5); }

/// Updates the scores. In a battle between camps, the number on each side counts the deaths of the other camp.
void NetInGameUIManager::ShowScores()
{
    const NetInGameManager& battle = *NetInGameManager::I();
    const int32_t own = battle.GetSocre(NetInGameManager::MyNumber(), /*ofOpponents=*/false),
                  other = battle.GetSocre(NetInGameManager::MyNumber(), /*ofOpponents=*/true);
    pve_score->text = std::to_string(own);
    right_Score->text = fmt::format("{}/{}", maxScore - own, maxScore);
    left_Score->text = fmt::format("{}/{}", maxScore - other, maxScore);
}

void NetInGameUIManager::UpdateBeginCD(int32_t times)
{
    beginCD->Shown(true);
    beginText->text = std::to_string(times);
    beginText->scale = glm::vec2(1.6f);
    world.tweens.To(*beginText, &Widget::scale, glm::vec2(1), 0.3);
    CancelLater("HideBeginCD");
    Later(times <= 1 ? 1 : 2, "HideBeginCD"); // hides it even if the countdown is interrupted
}

void NetInGameUIManager::HideBeginCD() { beginCD->Shown(false); }

// Orders

void NetInGameUIManager::SendOrder(const std::string& order)
{
    room::Everywhere(View().Get(), To::All, *this, &NetInGameUIManager::RumqRPC_SetOrder, order, world.Get<Rooms>().Me());
}

void NetInGameUIManager::RumqRPC_SetOrder(std::string order, Ptr<room::Player> player)
{
    const Ptr<room::Player>& from = world.Get<Rooms>().Caller();
    const Ref<NetRoleInfo> panel = player && (!from || from == player) ? PanelOf(player) : nullptr;
    constexpr std::pair<std::string_view, const char*> icons[] { { "冲啊!", "ui/sword" }, { "撤退!", "ui/boots" }, { "救命!", "ui/help" } };
    const auto* known = std::ranges::find(icons, order, &std::pair<std::string_view, const char*>::first);
    if (panel && known != std::end(icons)) // other texts are ignored, so that nobody can write on the others' screens
        panel->ShowOrder(Language::DebugGet(order), known->second);
}

// Damage numbers

void NetInGameUIManager::RumqRPC_OnHitNumber(bool miss, glm::vec3 position, bool crit, int32_t hurt, bool isMagic, int32_t hurtCamp)
{
    const Ref<NetInGameManager> battle = NetInGameManager::I();
    if (!battle || !battle->player || !InGameUIManager::IsValid())
        return;
    const bool isOwnSide = hurtCamp == battle->netRoomPlayers.GetPlayerCamp(NetInGameManager::MyNumber());
    InGameUIManager::I()->ShowHitNumber(miss, crit, hurt, position, isOwnSide ? "hitred" : isMagic ? "hitblue" : "white");
}

void NetInGameUIManager_Server::OnCreate()
{
    View()->Id(NetInGameUIManager::ViewId);
    MessageBus::AddListener(ConstUtility::MESSAGEHITNUMBER, *this, &NetInGameUIManager_Server::OnHitNumber);
}

/// Sends the damage number of a hit to the players.
void NetInGameUIManager_Server::OnHitNumber(const Message& message)
{
    const auto* blow = message.data.Value<com::Oxbrel::Messages::HitNumberMessage>();
    const Ref<NetInGameManager> battle = NetInGameManager::I();
    if (!blow || !battle)
        return;
    const int32_t camp = blow->hurtObj ? battle->netRoomPlayers.GetPlayerCamp(blow->hurtObj->netOwnerID()) : -1;
    View()->Call(To::Others, "RumqRPC_OnHitNumber", blow->miss, blow->position, blow->crit, blow->hurt, blow->isMagic, camp);
}

// Notices of deaths

namespace {

/// Returns the name of a player and, if it differs, that of the player's hero. The player's own role has the same name as the player.
std::string LabelOf(const NetPlayerInfo& info)
{
    const Ref<Player> hero = info.roles.empty() ? nullptr : info.roles.front()->player();
    const std::string name = hero ? hero->characterInfo->characterName : "";
    return name.empty() || name == info.playerName ? Escaped(info.playerName)
                                                   : fmt::format("{} ({})", Escaped(info.playerName), Escaped(name));
}

std::string Colored(const NetPlayerInfo& info)
{
    const bool isFriend = info.m_camp == NetInGameManager::I()->GetNetPlayerInfoCamp(NetInGameManager::MyNumber());
    return fmt::format("<color={}>{}</color>", isFriend ? "sky" : "coral", LabelOf(info));
}

}

void KillTipObject::Init(const std::string& kill, const std::string& beKill)
{
    Kill->text = kill;
    BeKill->text = beKill;
    const Ref<Widget> shown = object->Find<Widget>();
    shown->shift = { 0, -60 };
    shown->alpha = 0;
    MoveTo(Place::Next);
}

void KillTipObject::MoveTo(Place place)
{
    struct Look {
        float y, scale, alpha;
    };
    constexpr Look looks[] { { -34, 0.7f, 0.6f }, { 0, 1, 1 }, { 36, 0.8f, 0.75f }, { 62, 0.6f, 0 } };
    constexpr double seconds = 0.25;
    const Look& look = looks[size_t(place)];
    const Ref<Widget> shown = object->Find<Widget>();
    world.tweens.To(*shown, &Widget::shift, glm::vec2(0, look.y), seconds);
    world.tweens.To(*shown, &Widget::scale, glm::vec2(look.scale), seconds);
    world.tweens.To(*shown, &Widget::alpha, look.alpha, seconds);
    if (place == Place::Gone)
        Start([](KillTipObject& self) -> Routine {
            co_await Seconds(seconds);
            self.object->Destroy();
        }(*this));
}

/// Adds a notice of a death to those that wait to be shown.
void NetInGameUIManager::OnShowKillerInfo(const Message& message)
{
    const auto* told = message.data.Value<KillerInfoMessage>();
    if (!told || !told->died)
        return;
    notices_.push_back({ told->killer ? Colored(*told->killer) : Language::DebugGet(22057), Colored(*told->died) }); // "A trap"
}

/// Moves the notices of deaths on. Each place shows a notice for five seconds, or for one second if another notice is waiting.
void NetInGameUIManager::ShowKills()
{
    using Place = KillTipObject::Place;
    constexpr float usual = 5, hurried = 1;
    if (!nextKill_ && !notices_.empty()) {
        nextKill_ = templates.Make("KillTipObject", *killTip)->Find<KillTipObject>();
        nextKill_->Init(notices_.front().killer, notices_.front().died);
        notices_.pop_front();
    }
    killShowCD_ += float(world.clock.Delta());
    const bool isMoving = nextKill_ ? !nowKill_ || killShowCD_ >= hurried : (nowKill_ || lastKill_) && killShowCD_ >= usual;
    if (!isMoving)
        return;
    killShowCD_ = 0;
    if (lastKill_)
        lastKill_->MoveTo(Place::Gone);
    lastKill_ = std::exchange(nowKill_, std::exchange(nextKill_, nullptr));
    if (lastKill_)
        lastKill_->MoveTo(Place::Last);
    if (nowKill_)
        nowKill_->MoveTo(Place::Now);
}

/// Shows how long a dead hero must still wait: the own one in the middle of the screen, others on their player's panel.
void NetInGameUIManager::OnShowResurrectionTime(const Message& message)
{
    const auto* told = message.data.Value<ResurrectionTimeMessage>();
    const Ptr<room::Player> player = told ? world.Get<Rooms>().Find(told->playerId) : nullptr;
    if (!player)
        return;
    if (player->isMe) {
        // only the last five seconds
        const bool isShown = !NetInGameManager::Kind().IsTogether() && told->countdown >= 1 && told->countdown <= 5;
        dieTime->Shown(isShown);
        dieText->text = std::to_string(told->countdown);
        CancelLater("HideCountdown");
        Later(2.5, "HideCountdown"); // hides it even if the connection is lost before its end
    } else if (const Ref<NetRoleInfo> panel = PanelOf(player)) {
        panel->ShowCountdown(told->countdown);
    }
}

void NetInGameUIManager::HideCountdown() { dieTime->Shown(false); }

// Battles against a boss

void NetInGameUIManager::ShowRanking(const Base_teamboss& boss)
{
    teamBossUIController->object->Active(boss.rankType >= 0);
    if (boss.rankType >= 0)
        teamBossUIController->InitUI(boss.rankType, boss.rankTip);
    killInfoUI->Init(boss.killTip, SpawnManager::IsValid() ? SpawnManager::I()->GetTotalEnemyNum() : 0);
}

void NetInGameUIManager::UpdateRanking(const std::vector<std::string>& ranking)
{
    std::vector<TeamBossUIController::RoleData> rows;
    for (const std::string& entry : ranking) {
        const std::vector<std::string> parts = values::Split(entry);
        const Ref<NetInGameManager> battle = NetInGameManager::I();
        const Ptr<NetPlayerInfo> info = battle && parts.size() == 2 ? battle->GetNetPlayerInfo(std::atoi(parts[0].c_str())) : nullptr;
        if (info)
            rows.push_back({ info->actorNumber, info->heroURL.empty() ? "" : info->heroURL.front(), info->playerName,
                int32_t(std::strtod(parts[1].c_str(), nullptr)) });
    }
    teamBossUIController->SetData(NetInGameManager::MyNumber(), std::move(rows));
}

void NetInGameUIManager::ShowKillCount(int32_t count) { killInfoUI->SetValue(count); }

}
