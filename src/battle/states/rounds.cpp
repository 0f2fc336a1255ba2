#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/modes/room/netingameui.h"
#include "battle/net/netcharacter.h"
#include "battle/net/utility.h"
#include "battle/states/fade.h"
#include "battle/states/roomstates.h"
#include "core/fixedmirror.h"
#include "data/tables/language.h"
#include "platform/room/rooms.h"
#include "platform/ui/templates.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "presentation/effects/effectmanager.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(M::Battle::State_InGame_RoundCountdown)

/// The rounds of a duel with several heroes each.
namespace M::Battle {

void State_InGame_RoundCountdown::OnEnter()
{
    if (std::exchange(isEnState_, true))
        return;
    RoomState::OnEnter();
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->ActiveMainUI(false);
    countdown_ = Start(StartCountdown());
}

void State_InGame_RoundCountdown::OnExit()
{
    isEnState_ = false;
    RoomState::OnExit();
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->ActiveMainUI(true);
    countdown_.Stop();
}

Routine State_InGame_RoundCountdown::StartCountdown()
{
    const auto ready = [](const char* flag) { return M_Utility::WaitWhileRoomnetPlayer(flag, true, false, 30); };
    Ostrel::config->lockInputs = Ostrel::config->lockMovements = true;
    const int32_t round = ++Owner()->battleRound;
    if (round == 1) {
        if (M_Utility::IsNoOwnServer())
            co_await ShowBanner("LadderBegin", round);
    } else if (M_Utility::IsOwnServer()) {
        co_await WaitPlayerMoveEnd();
        co_await ready("np24");
        co_await ProcessNextRoundInfo();
        Owner()->SetGameTime(GameInfo::battleTime());
    } else {
        co_await ShowBanner(winner == NetInGameManager::MyNumber() ? "LadderWin" : "LadderLose", round);
        co_await Fade(true, 0.5f);
        co_await ready("np24");
        co_await ProcessNextRoundInfo();
        Owner()->SetGameTime(GameInfo::battleTime());
        co_await Seconds(0.5);
        co_await Fade(false, 1);
    }
    co_await ready("np22");
    if (round > 1 && M_Utility::IsNoOwnServer())
        co_await ShowBanner("LadderBegin", round);
    if (M_Utility::IsServer())
        Owner()->View()->Call(To::All, "RumqRPC_ResetNetPlayerIsIncountdown");
    EnterNext();
}

/// It goes by itself after a moment.
Routine State_InGame_RoundCountdown::ShowBanner(std::string banner, int32_t round)
{
    const Ref<GameObject> canvas = UIController::Canvas();
    if (canvas && templates.Has(banner)) {
        const Ref<GameObject> shown = templates.Make(banner, world, canvas);
        for (const Ref<Label>& text : shown->FindAll<Label>(Look::Everywhere)) {
            if (text->object->name.starts_with("数"))
                text->text = Language::DebugGet("battle/round", { round });
        }
        const Ref<Widget> band = shown->Find<Widget>();
        band->alpha = 0;
        band->shift = { -60, 0 };
        world.tweens.To(*band, &Widget::alpha, 1, 0.3);
        world.tweens.To(*band, &Widget::shift, glm::vec2(0), 0.3);
        co_await Seconds(1.5);
        if (shown)
            shown->Destroy();
    }
    co_await Seconds(0.5);
}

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

/// Of each player, the first hero who lives fights the next round. The dead leave the field.
Routine State_InGame_RoundCountdown::ProcessNextRoundInfo()
{
    for (const auto& info : std::vector(Owner()->netPlayerInfo)) {
        Ref<Player> next;
        for (const auto& role : info->roles) {
            const Ref<Player> hero = role->player();
            if (hero && hero->IsDied())
                hero->object->Active(false);
            else if (hero && !next)
                next = hero;
        }
        if (Effect::EffectManager::IsValid())
            Effect::EffectManager::I()->DestroyAllActiveEffects();
        if (!next)
            continue;
        next->object->Active(true);
        Place(next);
        co_await NextFrame();
    }
}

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
    if (NetInGameUIManager::IsValid())
        NetInGameUIManager::I()->ShowFighter(*hero);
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
