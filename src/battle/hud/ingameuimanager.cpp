#include "battle/hud/ingameuimanager.h"

#include "battle/fighter/moves/effects.h"
#include "battle/fighter/moves/messages.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/arrowcontroller.h"
#include "battle/hud/attackbutton.h"
#include "battle/hud/ingamecombomanager.h"
#include "battle/hud/panels/buffui.h"
#include "battle/hud/panels/pause.h"
#include "battle/hud/results/fightendmanager.h"
#include "battle/hud/roleinfo.h"
#include "battle/hud/selecttargetinfo.h"
#include "battle/input/ingamecharactercontrolmanager.h"
#include "battle/net/utility.h"
#include "core/pools.h"
#include "data/options/gamesetting.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "platform/audio/mixer.h"
#include "platform/room/rooms.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(M::Battle::InGameUIManager, FightResultUI, selectTargetInfoController, MainUI, TipUI, centerCanvas, frontCanvas, bloodParent,
    bossParent, lockView, autoObj, goldParent, btnPause, topBg, joystick, finalKillEffect, arrowRoot, arrowPath, lockToggle,
    gameRunningTimeText, gamePingText, goldTxt, autoText, summonRoot, rageEffectReady, summonIcon, rageBar, buffUIController, attackInfos,
    rollInfo, roleInfoBig, roleLieutenantInfo, roleInfos, buttonAlpha, soundVictory, soundFailure, PauseClick, ClickAutoBtn, SetLockView,
    ChangePlayer, CallLieutenant, ChangeSummon)

using M::Settings::GameSetting;

namespace M::Battle {

namespace {

constexpr int32_t battleWeight = 2; // the weight with which the battle itself shows or hides the interface, see ActiveMainUI

/// Whether this mode allows a lieutenant, even if the player has none.
bool HasLieutenant(const FightStartType& mode)
{
    using enum FightStartTypeEnum;
    static constexpr std::array alone { Tower, Reward, Arena, Famous, Gaiden };
    return mode.ISPVE() && std::ranges::find(alone, mode.type()) == alone.end();
}

}

void InGameUIManager::OnCreate() { CheckInstance(); }

void InGameUIManager::OnEnable()
{
    Listen(true);
    isRun = true;
}

void InGameUIManager::OnDisable() { Listen(false); }

/// Registers the handlers of all messages that this class receives, or removes them.
void InGameUIManager::Listen(bool isListening)
{
    const auto hear = [&](std::string_view type, auto operation, std::string_view recipient = "") {
        if (isListening)
            MessageBus::AddListener(type, *this, operation, recipient);
        else
            MessageBus::RemoveListener(type, *this, operation, recipient);
    };
    hear(ConstUtility::MESSAGEHITNUMBER, &InGameUIManager::OnHitNumber);
    hear(ConstUtility::MESSAGEBLOODCREATE, &InGameUIManager::OnBloodCreate);
    hear(ConstUtility::MESSAGEGAUGETIPTIP, &InGameUIManager::GaugeTip);
    hear(ConstUtility::MESSAGESHOWMAINUI, &InGameUIManager::OnShowMainUI);
    hear(ConstUtility::MESSAGEINGAMEEVENT, &InGameUIManager::OnShowMainUI, "ShowMainUI");
    hear(ConstUtility::MESSAGEPLAYERCHANGED, &InGameUIManager::OnPlayerChanged);
    hear(ConstUtility::MESSAGECHARACTERHIT, &InGameUIManager::OnCharacterHit);
    hear(ConstUtility::MESSAGECOMBO, &InGameUIManager::OnCombo);
    hear(ConstUtility::MESSAGERESETCOMBO, &InGameUIManager::OnResetCombo);
    hear(ConstUtility::MESSAGEFIGHTEND, &InGameUIManager::OnFightEnd);
}

/// Prepares the parts of the interface for this mode. It stays hidden until the fight begins.
void InGameUIManager::OnStart()
{
    combo_ = object->FindAll<InGameComboManager>(Look::Everywhere).front();
    btnPause->Shown(HasPauseButton());
    if (templates.Has(GameInfo::ui_Pause()))
        PauseSet(templates.Make(GameInfo::ui_Pause(), world, object));
    ArrowController::CreateInstance();
    roleLieutenantInfo->Show(!GameInfo::fightSType || HasLieutenant(*GameInfo::fightSType));
    constexpr int32_t autoBattle = 452; // its type in OpenFunc
    const bool isOpen
        // an active automatic mode must always have a button to turn it off
        = OpenFunc::IsOpen(autoBattle) || GameSetting::AutoAiMode() != 0;
    autoObj->Shown(GameInfo::hasAutoAi() && isOpen);
    SetAutoBtn();
    if (const Ref<Hatchpen> pool
        = Hatchpen::Find(ConstUtility::POOLINGAMEPOOL)) { // created in advance, so that the first hits cause no delay
        pool->CreateMyTempletPool("HitNumberNormal", 25);
        pool->CreateMyTempletPool("HitNumberMiss", 5);
        pool->CreateMyTempletPool("HitNumberCrit", 10);
    }
    for (const Ref<RoleInfo>& panel : roleInfos)
        panel->Show(false);
    if (!InGameManager::IsValid() || !InGameManager::I()->player)
        ActiveMainUI(false, battleWeight); // hidden until the fight begins
    else
        SetAttackInfo(*InGameManager::I()->player);
}

void InGameUIManager::OnDestroy()
{
    if (fullMusic_ >= 0)
        world.Get<audio::Mixer>().MusicVolume(fullMusic_);
    if (ArrowController::IsValid())
        ArrowController::I()->object->Destroy();
    BaseINetSingleton<InGameUIManager>::OnDestroy();
}

/// Updates the whole interface after each frame.
void InGameUIManager::OnAfterFrame()
{
    if (!isRun || !InGameManager::IsValid())
        return;
    const InGameManager& battle = *InGameManager::I();
    ShowGameTime(battle);
    if (battle.player && battle.player->characterInfo)
        UpdateSkillButton(*battle.player);
    ShowHeroes(battle, SwitchCover());
    SetRoleSummon(battle);
    if (roleLieutenantInfo->object->Active())
        ShowLieutenant(battle);
    UpdateBuffUI(battle);
}

float InGameUIManager::SwitchCover() const
{
    const Ptr<GlobalInfo> rules = Ostrel::config;
    const float passed = rules ? float(world.clock.StepNow() - rules->lastSubstitutionTime) : 0;
    return rules && passed < rules->substitutionCD ? std::clamp(1 - passed / rules->substitutionCD, 0.f, 1.f) : 0;
}

/// Shows the buffs of the player's hero, if the mode has a place for them.
void InGameUIManager::UpdateBuffUI(const InGameManager& battle)
{
    if (battle.player && showsBuffs)
        buffUIController->SetData(battle.player->buff);
}

/// Called when loading has finished and all fighters may move.
void InGameUIManager::BeginFight()
{
    LockViewActive(true);
    SetLockView(GameSetting::IsLockViewMode());
    if (GameInfo::Started().halfAward) // these modes show the gold from the beginning
        AddGold(GameInfo::GetTotalAward(), /*show=*/true);
    if (GameInfo::showMission() && !MainUI->transform->Find("FightMissionUI"))
        // below the tips of buffs in the drawing order
        templates.Make("FightMissionUI", *MainUI)->transform->Index(joystick->transform->Index() + 1);
}

// Showing and hiding

void InGameUIManager::ActiveMainUI(bool show, int32_t weight)
{
    if (weight < hiddenWeight_)
        return;
    MainUI->Shown(show);
    TipUI->Shown(show);
    centerCanvas->alpha = show ? 1 : 0; // life bars would overlap with the black bars of a film
    hiddenWeight_ = show ? -1 : weight;
    SetTopBgAlpha(show ? 1 : 0);
    if (!show && InGameCharacterControlManager::IsValid())
        InGameCharacterControlManager::I()->ReleaseInput();
    SetJoystick(show);
}

void InGameUIManager::SetJoystick(bool show) { joystick->Shown(show); }

/// Shows or hides the interface, as the battle or a fighter's move requests.
void InGameUIManager::OnShowMainUI(const Message& message)
{
    if (const bool* show = message.data.Value<bool>()) { // sent by the battle itself
        ActiveMainUI(*show, battleWeight);
        if (*show)
            BeginFight();
    } else if (const auto* weighed = message.data.Value<std::pair<bool, int32_t>>())
        ActiveMainUI(weighed->first, weighed->second);
    else if (const auto* payload = message.data.Value<com::Oxbrel::Messages::InGameEventMessage>(); payload && payload->ingameEvent->sender)
        ActiveMainUI(payload->ingameEvent->boolParameter); // sent by a move
}

void InGameUIManager::FadeOut()
{
    constexpr double seconds = 0.5;
    SetRageEffect(false, -1); // -1: stops the updates of the interface
    world.tweens.To(*centerCanvas, &Widget::alpha, 0, seconds);
    world.tweens.To(*MainUI, &Widget::alpha, 0, seconds);
    world.tweens.To(*TipUI, &Widget::alpha, 0, seconds);
    for (const Ref<AttackButton>& button : attackInfos)
        world.tweens.To(*button, &Widget::scale, glm::vec2(0.0001f), seconds);
}

void InGameUIManager::SetFightResultUI(bool show) { FightResultUI->Shown(show); }
void InGameUIManager::LockViewActive(bool show) { lockView->Shown(show); }

void InGameUIManager::SetLockView(bool on)
{
    GameSetting::IsLockViewMode(on);
    if (!InGameCharacterControlManager::IsValid())
        return;
    lockToggle->On(on && InGameCameraManager::IsValid());
    if (InGameCameraManager::IsValid() && InGameCameraManager::I()->orbitRig()->lockPlayerTarget != on)
        InGameCharacterControlManager::I()->LockTargetMode(on);
}

void InGameUIManager::LockViewForNow()
{
    const bool saved = GameSetting::IsLockViewMode();
    SetLockView(true);
    GameSetting::IsLockViewMode(saved);
}

void InGameUIManager::PauseSet(const Ref<GameObject>& panel)
{
    if (!panel || pauseUI_)
        return;
    pauseUI_ = panel;
    panel->transform->Parent(FightResultUI->Parent()->object, Placement::KeepLocal);
    if (const Ref<Widget> widget = panel->Find<Widget>())
        widget->at.free = widget->at.fill = true;
}

void InGameUIManager::PauseClick()
{
    if (!pauseUI_ || !GameSettingUIManager::IsValid() || !InGameManager::IsValid())
        return;
    // If the last hero has just died, an open pause window can still be closed, so that the player sees the result.
    if (GameSettingUIManager::I()->IsOpen() || (!disabledPause && !InGameManager::IsDecided()))
        GameSettingUIManager::I()->PauseClick();
}

/// Shows on its button whether the hero fights by hand, half automatically or automatically.
void InGameUIManager::SetAutoBtn()
{
    constexpr int32_t captions[] { 22001, 22002, 22003 };
    constexpr const char* frames[] { "quiet", "gold", "plaque" };
    const int32_t mode = std::clamp(GameSetting::AutoAiMode(), 0, 2);
    autoText->text = Language::DebugGet(captions[mode]);
    autoObj->frame = frames[mode];
}

void InGameUIManager::ClickAutoBtn()
{
    if (!InGameManager::IsValid() || !InGameManager::I()->player)
        return;
    GameSetting::AutoAiMode(GameSetting::AutoAiMode() + 1);
    SetAutoBtn();
    if (!InGameCharacterControlManager::IsValid() || InGameCharacterControlManager::I()->IsMoveEnd())
        InGameManager::I()->player->OpenAutoAI(true);
}

// Time, numbers and effects

/// Shows the battle's time, in red during the last seconds, and in rooms the time that a message takes to the server and back.
void InGameUIManager::ShowGameTime(const InGameManager& battle)
{
    const float left = battle.GameTimeRemaining();
    if (left > lastSeconds && std::exchange(remainingTimeCount_, lastSeconds) < lastSeconds) // a new round has started
        gameRunningTimeText->color = "";
    if (left >= 0 && left < float(remainingTimeCount_)) { // the text grows for a moment in each of the last ten seconds, and ticks
        --remainingTimeCount_;
        gameRunningTimeText->color = "red";
        gameRunningTimeText->scale = glm::vec2(1);
        world.tweens.To(*gameRunningTimeText, &Widget::scale, glm::vec2(1.3f), 0.4).ThereAndBack(2);
        world.Get<audio::Mixer>().Play("DiscTick", { .volume = 1.5f });
    }
    const auto seconds = int32_t(std::max(0.f, battle.GameShowTime));
    gameRunningTimeText->text = fmt::format("{}:{:02}", seconds / 60, seconds % 60);
    const Rooms& rooms = world.Get<Rooms>();
    gamePingText->Shown(M_Utility::isNetGame && !rooms.IsOffline());
    gamePingText->text = fmt::format("Ping:{}", rooms.IsConnected() ? rooms.RoundTrip() : 9999);
}

void InGameUIManager::AddGold(int32_t total, bool show)
{
    goldParent->Shown(show || total > 0);
    goldTxt->text = std::to_string(total);
    goldParent->scale = glm::vec2(1.2f);
    world.tweens.To(*goldParent, &Widget::scale, glm::vec2(1), 0.25);
}

void InGameUIManager::SetTopBgAlpha(float alpha) { topBg->alpha = alpha; }

void InGameUIManager::FadeTopBgIn()
{
    topBg->alpha = 0;
    world.tweens.To(*topBg, &Widget::alpha, 1, 0.5);
}

void InGameUIManager::ShiftBuffs(float x) { buffUIController->object->Find<Widget>()->shift = { x, 0 }; }

void InGameUIManager::SetRageEffect(bool active, int32_t setRun)
{
    if (setRun != 0)
        isRun = setRun > 0;
    roleInfoBig->SetRageEffects(active);
}

void InGameUIManager::SetKillEffect(bool active)
{
    finalKillEffect->Shown(true);
    world.tweens.Kill(*finalKillEffect);
    world.tweens.To(*finalKillEffect, &Widget::alpha, active ? 1.f : 0.f, 0.2).Real();
    if (!active)
        return;
    killEffectEnd_ = world.clock.RealNow() + 1;
    finalKillEffect->alpha = 0;
    finalKillEffect->scale = glm::vec2(1.6f);
    world.tweens.To(*finalKillEffect, &Widget::scale, glm::vec2(1), 0.25).Real();
}

void InGameUIManager::SetArrowActive(bool active) { arrowRoot->Shown(active); }
void InGameUIManager::SetArrowAngle(float angleZ) { arrowPath->turn = -angleZ; }

/// Tells the player that the hero lacks energy, and highlights the attack button.
void InGameUIManager::GaugeTip()
{
    TipPort::ViewSys(Language::DebugGet(22014)); // "Not enough energy."
    for (const Ref<AttackButton>& button : attackInfos) {
        if (button->slot < 0) // the attack button, which starts a strong blow when it is held
            button->ShowEffects();
    }
}

/// Whether the rules of the fight delay the number of hits until the combo is over.
static bool IsComboShownLater()
{
    return Ostrel::config && Ostrel::config->comboOptions.comboDisplayMode == ComboDisplayMode::ShowAfterComboExecution;
}

/// Shows the number of hits in a row, if they are those of the player's hero.
void InGameUIManager::OnCombo(const Message& message)
{
    const auto* payload = message.data.Value<ComboMessage>();
    if (payload && !IsComboShownLater() && InGameManager::IsValid() && payload->character == Ref<Character>(InGameManager::I()->player)
        && payload->combo > 0)
        combo_->SetCombo(payload->character, payload->combo);
}

void InGameUIManager::OnResetCombo(const Message& message)
{
    if (const auto* payload = message.data.Value<ComboMessage>(); payload && IsComboShownLater())
        combo_->ResetCombo(payload->character);
}

// The end of the battle

void InGameUIManager::PlayResultSound(bool isWin)
{
    const std::string& sound = isWin ? soundVictory : soundFailure;
    if (sound.empty())
        return;
    audio::Mixer& mixer = world.Get<audio::Mixer>();
    mixer.Play(sound);
    if (fullMusic_ < 0)
        Start(LowerMusic(sound));
}

/// Lowers the music while a sound plays.
Routine InGameUIManager::LowerMusic(std::string sound)
{
    constexpr float fade = 0.5f, reduction = 0.6f;
    fullMusic_ = world.Get<audio::Mixer>().MusicVolume();
    for (const bool isLowering : { true, false }) {
        for (float t = 0; t < fade; t += world.clock.Delta()) {
            const float share = isLowering ? t / fade : 1 - t / fade;
            world.Get<audio::Mixer>().MusicVolume(fullMusic_ * (1 - share * reduction));
            co_await NextFrame();
        }
        while (isLowering && world.Get<audio::Mixer>().IsPlaying(sound))
            co_await NextFrame();
    }
    world.Get<audio::Mixer>().MusicVolume(std::exchange(fullMusic_, -1.f));
}

/// Called when the battle is over. Shows its result.
void InGameUIManager::OnFightEnd(const Message& message)
{
    const auto* end = message.data.Value<FightEndMessage>();
    if (!end)
        return;
    Start(ShowResult(end->isWin));
}

Routine InGameUIManager::ShowResult(bool isWin)
{
    if (topBg->alpha > 0)
        co_await world.tweens.To(*topBg, &Widget::alpha, 0, 0.3);
    PlayResultSound(isWin && (!InGameManager::IsValid() || InGameManager::I()->HasHeldOut()));
    ShowFightEndUI(isWin);
}

void InGameUIManager::ShowFightEndUI(bool isWin)
{
    if (Ostrel::config)
        Ostrel::config->lockInputs = Ostrel::config->lockMovements = true;
    if (GameSettingUIManager::IsValid() && GameSettingUIManager::I()->IsOpen())
        GameSettingUIManager::I()->BattleClose(); // the pause window would cover the result
    ActiveMainUI(false, battleWeight);
    FightResultUI->Shown(true);
    FightEndManager::I()->FightEnd(isWin);
}

}
