#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/arrowcontroller.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/modes/room/roomstates.h"
#include "battle/net/netcharacter.h"
#include "battle/net/utility.h"
#include "battle/states/fade.h"
#include "core/constutility.h"
#include "core/fixedmirror.h"
#include "data/texts/language.h"
#include "platform/room/rooms.h"
#include "platform/ui/templates.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "presentation/effects/effectmanager.h"
#include "ui/framework/effects/screenfade.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(M::Battle::State_InGame_RoundCountdown)

/// State_InGame_RoundCountdown: the rounds of a duel with several heroes per player.
namespace M::Battle {

namespace {

constexpr float bannerTime = 2; // seconds for which a banner is visible and the fight is locked

}

/// Hides the user interface and begins the countdown, unless it is already running.
void State_InGame_RoundCountdown::OnEnter()
{
    if (std::exchange(isEnState_, true))
        return;
    RoomState::OnEnter();
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->ActiveMainUI(false);
    countdown_ = Start(StartCountdown());
}

/// Stops the countdown, and removes its banner and the black screen.
void State_InGame_RoundCountdown::OnExit()
{
    isEnState_ = false;
    RoomState::OnExit();
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->ActiveMainUI(true);
    countdown_.Stop();
    waiting_.Stop();
    if (std::exchange(isCovered_, false)) // the battle may end while the screen is black
        ScreenFade::Remove();
    if (band_)
        band_->Destroy();
}

/// Returns whether the master has already started the round that this machine is still preparing.
bool State_InGame_RoundCountdown::IsFought() const
{
    return !M_Utility::IsServer() && M_Utility::GetNetRoomProperties(NetInGameManager::FoughtRound, 0) >= Owner()->battleRound;
}

// The limit is longer before the first round, when slow devices may still be loading. Between rounds it is shorter, as the players see a
// black screen.
Routine State_InGame_RoundCountdown::AwaitAll(std::string flag)
{
    constexpr float loading = 30, betweenRounds = 10; // seconds
    const float longest = Owner()->battleRound > 1 ? betweenRounds : loading;
    waiting_ = Start(Owner()->AwaitPlayers(std::move(flag), longest));
    co_await Until([this] { return !waiting_.Running() || IsFought(); });
    waiting_.Stop();
}

/// Prepares the next round and starts it. If the master, which may be faster, has called another round meanwhile, prepares that one, too.
Routine State_InGame_RoundCountdown::StartCountdown()
{
    do
        co_await PrepareRound();
    while (M_Utility::GetNetRoomProperties(NetInGameManager::CalledRound, 0) > Owner()->battleRound);
    EnterNext();
}

/// Prepares the next round. A player who reconnects after it has begun enters the latest round directly, without banners.
Routine State_InGame_RoundCountdown::PrepareRound()
{
    Ostrel::config->lockInputs = Ostrel::config->lockMovements = true;
    const int32_t called = M_Utility::GetNetRoomProperties(NetInGameManager::CalledRound, 0);
    const int32_t round = Owner()->battleRound = std::max(Owner()->battleRound + 1, called);
    const bool isLate = IsFought();
    if (isLate) {
        co_await ProcessNextRoundInfo();
    } else if (round == 1) {
        if (M_Utility::IsNoOwnServer())
            co_await ShowBanner("LadderBegin", round);
    } else if (M_Utility::IsOwnServer()) {
        co_await WaitPlayerMoveEnd();
        co_await AwaitAll(ConstUtility::NETPLAYERISPLAYERENDMOVE);
        co_await ProcessNextRoundInfo();
    } else {
        co_await ShowBanner(winner == NetInGameManager::MyNumber() ? "LadderWin" : "LadderLose", round);
        isCovered_ = true;
        co_await Fade(/*toBlack=*/true, 0.5f);
        co_await AwaitAll(ConstUtility::NETPLAYERISPLAYERENDMOVE);
        co_await ProcessNextRoundInfo();
        co_await Seconds(0.5); // the new heroes take their places behind the black screen
        co_await Fade(/*toBlack=*/false, 1);
        isCovered_ = false;
    }
    co_await AwaitAll(ConstUtility::NETPLAYERISINCOUNTDOWN);
    if (round > 1 && M_Utility::IsOwnServer())
        co_await Seconds(bannerTime); // the battle server waits while the players see the banner
    else if (round > 1 && !isLate)
        co_await ShowBanner("LadderBegin", round);
    if (M_Utility::IsServer()) {
        M_Utility::SetNetRoomProperties({ { NetInGameManager::FoughtRound, round } });
        Owner()->View()->Call(To(To::All).Buffered(), "RumqRPC_ResetNetPlayerIsIncountdown");
    }
    ClearField();
}

/// Removes all heroes who died before this round, in case this machine was notified late.
void State_InGame_RoundCountdown::ClearField()
{
    const auto fallen = M_Utility::GetNetRoomProperties<std::vector<int32_t>>(NetInGameManager::FallenHeroes);
    for (const Ref<Character>& fighter : Owner()->allList) {
        if (fighter && fighter->View() && std::ranges::find(fallen, fighter->View()->Id()) != fallen.end())
            fighter->object->Active(false);
    }
}

/// Shows a banner, which disappears by itself after a moment.
Routine State_InGame_RoundCountdown::ShowBanner(std::string banner, int32_t round)
{
    const Ref<GameObject> canvas = UIController::Canvas();
    if (canvas && templates.Has(banner)) {
        const Ref<GameObject> shown = band_ = templates.Make(banner, world, canvas);
        for (const Ref<Label>& text : shown->FindAll<Label>(Look::Everywhere)) {
            if (text->object->name.starts_with("数")) // the label for the number of the round
                text->text = Language::DebugGet("battle/round", { round });
        }
        const Ref<Widget> band = shown->Find<Widget>();
        band->alpha = 0;
        band->shift = { -60, 0 };
        world.tweens.To(*band, &Widget::alpha, 1, 0.3);
        world.tweens.To(*band, &Widget::shift, glm::vec2(0), 0.3);
        co_await Seconds(bannerTime - 0.5f);
        if (shown)
            shown->Destroy();
    }
    co_await Seconds(0.5); // the rest of `bannerTime`, without the banner
}

/// Waits until all heroes on the field have finished their moves.
Routine State_InGame_RoundCountdown::WaitPlayerMoveEnd()
{
    co_await NextFrame();
    for (const auto& info : std::vector(Owner()->netPlayerInfo)) {
        for (const auto& role : std::vector(info->roles)) {
            const Ref<Player> hero = role->player();
            co_await Until([hero] { return !hero || !hero->object->Active() || !hero->currentMove(); });
        }
    }
}

/// Brings the first living hero of each player onto the field for the next round, and removes the dead ones.
Routine State_InGame_RoundCountdown::ProcessNextRoundInfo()
{
    if (ArrowController::IsValid())
        ArrowController::I()->HideAll(); // they appear again with the next hero
    if (Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->DestroyAllActiveEffects();
    const auto fallen = M_Utility::GetNetRoomProperties<std::vector<int32_t>>(NetInGameManager::FallenHeroes);
    for (const auto& info : std::vector(Owner()->netPlayerInfo)) {
        Ref<Player> next;
        for (const auto& role : info->roles) {
            const Ref<Player> hero = role->player();
            if (hero && std::ranges::find(fallen, role->viewId) != fallen.end())
                hero->IsDied(true); // this machine may have been disconnected when the hero died
            if (hero && hero->IsDied())
                hero->object->Active(false);
            else if (hero && !next)
                next = hero;
        }
        if (!next)
            continue;
        next->object->Active(true);
        Place(next);
        co_await NextFrame();
    }
    Owner()->SetGameTime(GameInfo::battleTime());
}

/// Puts a hero at its start position for the next round, and prepares its control.
void State_InGame_RoundCountdown::Place(const Ref<Player>& hero)
{
    NetInGameManager& battle = *Owner();
    if (const Ref<Transform> start = battle.GetPlayerInitTr(hero->netOwnerID())) {
        hero->PhysicsScript()->actorController->SetPosition(start->WorldPosition());
        hero->PhysicsScript()->actorController->SetRotation(vectors::Upright(start->rotation * vectors::forward));
    }
    hero->SetLocalIsActivated(true);
    const Ref<NetPlayer> net = hero->object->Find<NetPlayer>();
    if (net)
        net->Initialize();
    if (hero->netOwnerID() != NetInGameManager::MyNumber()) {
        if (net)
            net->SetSide();
        if (battle.SteersHero(*hero))
            hero->ResetAI();
        return;
    }
    if (M::Common::FixedMirrorManager::IsValid())
        M::Common::FixedMirrorManager::I()->ResetFixedMirror();
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->orbitRig()->fixedUserType = false;
    battle.InitCameraPosition();
    battle.SetPlayerController(hero);
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->FrameForceToCameraAnchor();
}

}
