#include "battle/hud/panels/pause.h"

#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/results/fightendmanager.h"
#include "core/application.h"
#include "core/timemanager.h"
#include "data/base/dataport.h"
#include "data/options/gamesetting.h"
#include "data/options/port.h"
#include "data/texts/language.h"
#include "platform/hold.h"
#include "platform/ui/richtext.h"
#include "platform/ui/templates.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/framework/views/uicontroller.h"

using M::Common::TimeManager;
using M::Settings::GameSetting;

namespace M::Battle {

bool IsSteered() { return !GameInfo::hasAutoAi() || GameSetting::AutoAiMode() == 0; }

bool HasPauseButton() { return !(GameInfo::fightSType && GameInfo::fightSType->isTower()) && templates.Has(GameInfo::ui_Pause()); }

/// Pauses the battle when the back key is pressed. If the player controls the hero and the mode can be paused, a phone call or another
/// window that gets the focus does the same. If the pause button is hidden at that moment, the battle pauses soon after it has appeared.
/// In modes without this button, time stands still until the player is back.
class PausesOnBack : public ClosesOnBack {
public:
    void OnBackKey() override
    {
        if (InGameUIManager::IsValid() && InGameUIManager::I()->ShowsPause())
            InGameUIManager::I()->PauseClick();
    }

private:
    void OnCreate() override
    {
        Application& application = world.Get<Application>();
        application.paused.Add(*this, &PausesOnBack::OnAway);
        application.focused.Add(*this, &PausesOnBack::OnFocused);
    }
    void OnFrame() override
    {
        constexpr float settled = 1; // seconds until the interface has finished its opening animation
        const bool isShown = InGameUIManager::IsValid() && InGameUIManager::I()->ShowsPause();
        const float before = std::exchange(shownFor_, isShown ? shownFor_ + world.clock.Delta() : 0);
        if (before < settled && shownFor_ >= settled)
            OnFocused(world.Get<Application>().hasFocus);
        WaitForPlayer();
    }
    void OnFocused(bool hasFocus) { OnAway(!hasFocus); }
    void OnAway(bool isAway)
    {
        const Ref<GameSettingUIManager> window = GameSettingUIManager::IsValid() ? GameSettingUIManager::I() : nullptr;
        if (isAway && IsSteered() && window && !window->IsOpen() && !window->ignoreTimeScale)
            OnBackKey();
        WaitForPlayer();
    }

    /// Stops time while the player is away, if the mode has no pause button. Something else, such as a lesson, may have stopped it already,
    /// and may let it run again meanwhile. Only the keyboard focus counts, because some desktops don't report that a minimised window was
    /// restored.
    void WaitForPlayer()
    {
        if (world.Get<Application>().hasFocus || HasPauseButton() || !IsSteered() || !Ostrel::gameRunning || InGameManager::IsDecided())
            return stop_.Release();
        if (TimeManager::GamePause())
            return;
        stop_.Release();
        TimeManager::GamePause(true);
        stop_ = Hold(*this, [] { TimeManager::GamePause(false); });
    }

    float shownFor_ = 0;
    Hold stop_;
};

}

DESCRIBE(M::Battle::PausesOnBack)
DESCRIBE(M::Battle::GameSettingUIManager, ignoreTimeScale, about, title, root, btnInfo, panelSetting, aboutPlace, tableCtrl, toggleHDR,
    attackAutoRotateToTarget, musicVolume, soundVolume, PauseClick, BattleExit, onClickLogOut, OnTab, ChangeMusicVolume, ChangeSoundVolume,
    onChangHDR, OnAttackAutoRotateToTargetChange)

namespace M::Battle {

void GameSettingUIManager::OnCreate()
{
    BaseISingleton<GameSettingUIManager>::OnCreate();
    if (ignoreTimeScale)
        title->text = Language::DebugGet("battle/goeson");
    else if (const std::string& own = GameInfo::Started().pauseTitle; !own.empty())
        title->text = Escaped(own);
    if (!about.empty())
        panelInfo = templates.Make<PauseInfo>(about, *aboutPlace);
    root->Shown(false);
}

void GameSettingUIManager::OnDestroy()
{
    if (root && root->object->Active())
        Pause(false);
    BaseISingleton<GameSettingUIManager>::OnDestroy();
}

/// Stops time or lets it run again, unless the battle continues while the window is open.
void GameSettingUIManager::Pause(bool isPaused) const
{
    if (!ignoreTimeScale)
        TimeManager::GamePause(isPaused);
}

void GameSettingUIManager::PauseClick() { root->object->Active() ? BattleClose() : BattleOpen(); }

void GameSettingUIManager::BattleOpen()
{
    root->Shown(true);
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->SetJoystick(false);
    Pause(true);
    InitUI();
}

void GameSettingUIManager::BattleClose()
{
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->SetJoystick(true);
    Pause(false);
    root->Shown(false);
}

/// Opens the first tab, and shows the present settings.
void GameSettingUIManager::InitUI()
{
    btnInfo->Shown(bool(panelInfo));
    tableCtrl->Shown(bool(panelInfo)); // a single tab would do nothing
    tableCtrl->OnSwitchTab(panelInfo ? 0 : 1);
    toggleHDR->On(GameSetting::IsHDR());
    attackAutoRotateToTarget->On(GameSetting::AttackAutoRotateToTarget());
    musicVolume->Value(GameSetting::MusicVolume());
    soundVolume->Value(GameSetting::SoundVolume());
}

void GameSettingUIManager::OnTab(int32_t index) { index == 0 ? onClickCopyInfo() : onClickSetting(); }

/// Shows the tab with information about the stage.
void GameSettingUIManager::onClickCopyInfo()
{
    panelSetting->Shown(false);
    if (!panelInfo)
        return;
    panelInfo->object->Active(true);
    panelInfo->SetData();
}

/// Shows the tab with the settings.
void GameSettingUIManager::onClickSetting()
{
    panelSetting->Shown(true);
    if (panelInfo)
        panelInfo->object->Active(false);
}

/// Changes the volume of the music. DataPort::option does this if it exists, as it also stores the volume for the login screen.
void GameSettingUIManager::ChangeMusicVolume(float value)
{
    DataPort::option ? DataPort::option->SoundVolBG(value) : GameSetting::SetMusicVolume(value, /*record=*/true);
}
void GameSettingUIManager::ChangeSoundVolume(float value)
{
    DataPort::option ? DataPort::option->SoundVolEff(value) : GameSetting::SetSoundVolume(value, /*record=*/true);
}
void GameSettingUIManager::onChangHDR(bool on) { GameSetting::IsHDR(on); }

/// Applies the setting to the present hero at once. Other heroes read it when the player changes to them.
void GameSettingUIManager::OnAttackAutoRotateToTargetChange(bool on)
{
    GameSetting::SetAttackAutoRotateToTarget(on);
    if (InGameManager::IsValid() && InGameManager::I()->player)
        InGameManager::I()->player->attactAutoRotateToTarger(on);
}

// Leaving the battle

/// Returns the question before leaving a battle early. It says that gold found so far is lost, or that damage to a shared boss or the
/// bounties won so far count.
static std::string QuestionBeforeExit()
{
    using enum FightStartTypeEnum;
    const Ptr<FightStartType>& mode = GameInfo::fightSType;
    const bool countsAnyway = mode && (mode->Is(BossWorld) || mode->Is(BossWorldHelp) || mode->Is(BossGuild) || mode->Is(Reward));
    if (mode && GameInfo::Started().halfAward)
        return Language::DebugGet("battle/endgold");
    return countsAnyway ? Language::DebugGet("battle/endcounts") : Language::DebugGet(22015); // "Give up this battle? It counts as lost."
}

void GameSettingUIManager::BattleExit()
{
    TipPort::ViewAnswer(QuestionBeforeExit(), [self = Ref<GameSettingUIManager>(*this)] {
        if (!self)
            return;
        const bool isOver = InGameManager::IsValid() && InGameManager::I()->isGameEnd;
        self->BattleExitImmediate();
        if (!isOver && FightEndManager::IsValid())
            FightEndManager::I()->FightEndOut();
    });
}

void GameSettingUIManager::BattleExitImmediate()
{
    BattleClose();
    TimeManager::GamePause(false);
    if (InGameManager::IsValid())
        InGameManager::I()->FightFailureImmediate();
}

/// Asks the player, then logs out.
void GameSettingUIManager::onClickLogOut()
{
    TipPort::ViewAnswer(Language::DebugGet(8028), [] { VessikarSDK::logout(true); }); // "Log out and return to the login screen?"
}

}
