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

/// What the player sees of a battle besides the world: heroes, buttons, bars, numbers and prompts. A mode names its template.
///
/// It only watches. The battle talks to it over the message bus, and after each frame it reads how the fighters are.
class InGameUIManager : public BaseINetSingleton<InGameUIManager> {
public:
    // Showing and hiding

    /// Hidden with a weight, it only shows again for that weight or a higher one.
    void ActiveMainUI(bool show) { ActiveMainUI(show, 0); }
    virtual void ActiveMainUI(bool show, int32_t weight);
    bool ShowsMainUI() const { return hiddenWeight_ < 0; }
    /// Somebody enters, or the fight is over: whatever a mode adds to the interface goes, too.
    bool IsFilm() const { return !ShowsMainUI(); }
    /// The fight is over: bars, buttons and stick go within half a second.
    void FadeOut();
    void SetFightResultUI(bool show);
    void SetJoystick(bool show);
    void LockViewActive(bool show);
    void SetLockView(bool on);
    /// Locks it for this battle only; the player's setting stays.
    void LockViewForNow();

    /// The panel that a pause opens. Only the first one counts.
    void PauseSet(const Ref<GameObject>& panel);
    void PauseClick();
    bool ShowsPause() const { return btnPause->Shown(); }
    void ClickAutoBtn();

    // Buttons

    /// Lets lessons switch off the buttons of moves and of the pause. Keys always work.
    void EnableButtons(bool areOn);
    /// Gives the buttons this fighter's moves.
    virtual void SetAttackInfo(Character& character);
    virtual void SetRollInfo(Character& character);
    virtual void UpdateSkillButton(Player& player);
    /// Whether the steered hero may start the move now.
    bool CanUseMove(const std::string& moveName) const;
    /// Null without one for that move.
    Ref<AttackButton> GetAttackInfo(std::string_view moveName) const;

    // Heroes

    /// Brings in the hero of the small panel with that number.
    virtual void ChangePlayer(int32_t index);
    void CallLieutenant();
    /// The main hero and the one that it calls take each other's place.
    void ChangeSummon();
    /// The panels trade places, so that the large one has this hero.
    void ShowAsMain(int32_t heroIndex);

    // Readouts

    void AddGold(int32_t total, bool show);
    void ShowHitNumber(bool isMiss, bool isCrit, int32_t hurt, const glm::vec3& at, const char* color);
    void SetTopBgAlpha(float alpha);
    void FadeTopBgIn();
    /// Moves the row of buffs to the right, where a mode has something else in its place.
    void ShiftBuffs(float x);
    /// With `setRun` above or below 0 the panels go on or stand still.
    void SetRageEffect(bool active, int32_t setRun);
    void SetKillEffect(bool active);
    bool IsPlayingKillEffect() const { return world.clock.RealNow() < killEffectEnd_; }
    // The arrow that leads to the next enemies.
    void SetArrowActive(bool active);
    void SetArrowAngle(float angleZ);
    void PlayResultSound(bool isWin);
    virtual void ShowFightEndUI(bool isWin);
    Routine ShowResult(bool isWin);

    /// How much of the time is left until the player may change heroes again, from 1 to 0.
    float SwitchCover() const;

    // What some modes show in another way. The component that a mode adds to the interface says so when it starts.
    bool hidesUnknownMoves = false; // there is no button for a move that the hero doesn't have
    bool marksFallen = true; // the small panels of dead heroes have a mark
    bool showsBuffs = true;

    bool disabledPause = false; // by tutorials
    Ref<Box> FightResultUI; // the place of the result
    Ref<Controller::SelectTargetInfoController> selectTargetInfoController;

    static constexpr int Order = 2000; // after the fighters, the camera and the bars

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

    // What the battle tells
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
    Ref<Widget> summonRoot, rageEffectReady; // of the one whom the main hero can call
    Ref<Image> summonIcon;
    Ref<Bar> rageBar;
    std::vector<Ref<AttackButton>> attackInfos; // without the roll
    Ref<AttackButton> rollInfo;
    Ref<BuffUIController> buffUIController;
    Ref<RoleInfo> roleInfoBig, roleLieutenantInfo;
    std::vector<Ref<RoleInfo>> roleInfos; // small panels
    float buttonAlpha = 0.5f; // of a button that can't be used now
    std::string soundVictory = "Victory", soundFailure = "Failure";
    bool isRun = true;

private:
    void Listen(bool isListening);
    void SetAutoBtn();
    void SetRoll(Player& player);
    void BeginFight();
    bool MayChangeHero() const;
    Ref<RoleInfo> PanelOf(int32_t heroIndex) const;
    Routine LowerMusic(float seconds);

    Ref<GameObject> pauseUI_;
    Ref<InGameComboManager> combo_;
    double killEffectEnd_ = -1;
    int32_t hiddenWeight_ = -1;
    static constexpr int32_t lastSeconds = 10;
    int32_t remainingTimeCount_ = lastSeconds;
    float fullMusic_ = -1; // while the music is lowered
};

}
