#pragma once

#include "core/managers.h"
#include "core/messagebus.h"
#include "platform/ui/widgets.h"
#include "platform/world.h"

namespace M::Battle {

class AttackButton;
class BuffUIController;
class Character;
class GameUIPrompts;
class InGameComboManager;
class InGameManager;
class Player;
class RoleInfo;
struct StartGameMessage;

namespace Controller {
class SelectTargetInfoController;
class NewEnemyTipController;
}

/// The user interface of a battle: panels of heroes, buttons, bars, numbers and prompts. Each mode names a template for it. It doesn't
/// influence the battle: it receives messages, and reads the state of the fighters after each frame.
class InGameUIManager : public BaseINetSingleton<InGameUIManager> {
public:
    // Visibility

    /// Shows or hides the interface. If it was hidden with a weight, calls with a lower weight are ignored until it is shown again.
    void ActiveMainUI(bool show) { ActiveMainUI(show, 0); }
    virtual void ActiveMainUI(bool show, int32_t weight);
    bool ShowsMainUI() const { return hiddenWeight_ < 0; }
    /// True while the interface is hidden, for the entrance of a fighter or after the battle. Widgets that a mode adds must be hidden then,
    /// too.
    bool IsFilm() const { return !ShowsMainUI(); }
    /// Fades out the whole interface within half a second, after the fight is over.
    void FadeOut();
    void SetFightResultUI(bool show);
    void SetJoystick(bool show);
    void LockViewActive(bool show);
    /// Locks the camera to the hero's target, or releases it, and stores this setting.
    void SetLockView(bool on);
    /// Locks the camera to the target for this battle only, without changing the player's setting.
    void LockViewForNow();

    /// Sets the panel that the pause button opens. Further calls are ignored.
    void PauseSet(const Ref<GameObject>& panel);
    /// Opens or closes the pause window.
    void PauseClick();
    bool ShowsPause() const { return btnPause->Shown(); }
    /// Changes to the next automatic mode.
    void ClickAutoBtn();

    // Buttons

    /// Enables or disables the buttons of moves and the pause button, for tutorials. Keys always work.
    void EnableButtons(bool areOn);
    /// Assigns this fighter's moves to the buttons.
    virtual void SetAttackInfo(Character& character);
    virtual void SetRollInfo(Character& character);
    virtual void UpdateSkillButton(Player& player);
    /// Whether the player's hero can start the move now.
    bool CanUseMove(const std::string& moveName) const;
    /// The button for this move, or null.
    Ref<AttackButton> GetAttackInfo(std::string_view moveName) const;

    // Heroes

    /// Changes to the hero in the small panel with this number. Does nothing in rooms, where the hero changes only when it dies.
    virtual void ChangePlayer(int32_t index);
    void CallLieutenant();
    /// Exchanges the main hero and the one whom it can summon.
    void ChangeSummon();
    /// Exchanges two panels, so that the large one shows this hero.
    void ShowAsMain(int32_t heroIndex);

    // Numbers and effects

    /// Shows `total` as the gold that was found in this battle. If it is 0, the display is visible only with `show`.
    void AddGold(int32_t total, bool show);
    /// `color` applies only to normal hits, not to critical ones and misses.
    void ShowHitNumber(bool isMiss, bool isCrit, int32_t hurt, const glm::vec3& at, const char* color);
    void SetTopBgAlpha(float alpha);
    /// Fades in the dark background behind the result.
    void FadeTopBgIn();
    /// Shifts the row of buffs to the right, for modes that show something else in its place.
    void ShiftBuffs(float x);
    /// Shows or hides the effect of full rage. `setRun` above 0 continues the updates of the interface, below 0 stops them; 0 changes
    /// nothing.
    void SetRageEffect(bool active, int32_t setRun);
    /// Shows or hides the picture for the last kill of the battle.
    void SetKillEffect(bool active);
    bool IsPlayingKillEffect() const { return world.clock.RealNow() < killEffectEnd_; }
    // The arrow that leads the player to the next enemies.
    void SetArrowActive(bool active);
    void SetArrowAngle(float angleZ);
    /// Plays the sound for victory or defeat, and lowers the music meanwhile.
    void PlayResultSound(bool isWin);
    /// Locks the player's input, hides the interface, and lets FightEndManager show the result.
    virtual void ShowFightEndUI(bool isWin);
    /// Fades out the background at the top, then shows the result.
    Routine ShowResult(bool isWin);

    /// The remaining share of the time until the player may change heroes again, from 1 to 0.
    float SwitchCover() const;

    // Settings for single modes. The component that a mode adds to the interface sets them at its start.
    bool hidesUnknownMoves = false; // true: hides buttons for moves that the hero doesn't have
    bool marksFallen = true; // true: marks the small panels of dead heroes
    bool showsBuffs = true;

    bool disabledPause = false; // set by tutorials
    Ref<Box> FightResultUI; // parent of the result panel
    Ref<Controller::SelectTargetInfoController> selectTargetInfoController;

    static constexpr int Order = 2000; // runs after the fighters, the camera and the life bars

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;
    void OnAfterFrame() override;
    void OnDestroy() override;

    virtual void ShowGameTime(const InGameManager& battle);
    virtual void ShowHeroes(const InGameManager& battle, float cover);
    virtual void ShowLieutenant(const InGameManager& battle);
    void SetRoleSummon(const InGameManager& battle);
    virtual void ShowButton(AttackButton& button, Player& player);
    virtual void UpdateBuffUI(const InGameManager& battle);

    // Handlers of messages from the battle
    virtual void OnBloodCreate(const Message& message);
    virtual void OnHitNumber(const Message& message);
    virtual void OnPlayerChanged(const Message& message);
    virtual void OnShowMainUI(const Message& message);
    virtual void OnFightEnd(const Message& message);
    virtual void GaugeTip();
    void OnCombo(const Message& message);
    void OnResetCombo(const Message& message);
    void OnCharacterHit(const Message& message);

    Ref<Box> MainUI, TipUI, centerCanvas, frontCanvas, bloodParent, bossParent;
    Ref<Widget> lockView, autoObj, goldParent, btnPause, topBg, joystick, finalKillEffect, arrowRoot, arrowPath;
    Ref<Toggle> lockToggle;
    Ref<Label> gameRunningTimeText, gamePingText, goldTxt, autoText;
    Ref<Widget> summonRoot, rageEffectReady; // for the hero whom the main hero can summon
    Ref<Image> summonIcon;
    Ref<Bar> rageBar;
    std::vector<Ref<AttackButton>> attackInfos; // the buttons for moves, except that for the roll
    Ref<AttackButton> rollInfo;
    Ref<BuffUIController> buffUIController;
    Ref<RoleInfo> roleInfoBig, roleLieutenantInfo;
    std::vector<Ref<RoleInfo>> roleInfos; // small panels
    float buttonAlpha = 0.5f; // opacity of buttons that can't be used now
    std::string soundVictory = "Victory", soundFailure = "Failure";
    bool isRun = true;

private:
    void Listen(bool isListening);
    void SetAutoBtn();
    void SetRoll(Player& player);
    void BeginFight();
    bool MayChangeHero() const;
    Ref<RoleInfo> PanelOf(int32_t heroIndex) const;
    Routine LowerMusic(std::string sound);

    Ref<GameObject> pauseUI_;
    Ref<InGameComboManager> combo_;
    double killEffectEnd_ = -1;
    int32_t hiddenWeight_ = -1;
    static constexpr int32_t lastSeconds = 10; // before the end; the clock is red then
    int32_t remainingTimeCount_ = lastSeconds;
    float fullMusic_ = -1; // the normal volume, while the music is lowered; otherwise -1
};

}
