#pragma once

#include "core/managers.h"
#include "platform/ui/widgets.h"

class CellItemList;
class CommonCell;
class TabController;

namespace M::Battle {

class StarMissions;

/// Whether the player controls the hero, instead of letting it fight automatically.
bool IsSteered();
/// Returns whether the player can pause this kind of battle.
bool HasPauseButton();

/// Information about the present battle in the pause window. Modes derive panels from it.
class PauseInfo : public Component {
public:
    virtual void SetData() { }
};

/// The part that is common to the panels of all stages: name, missions, rewards and the main enemy.
class PauseStage : public Component {
public:
    /// The columns of a stage's row that are shown.
    struct Facts {
        std::string name, awardShow, eid;
        int32_t fightAdvice = 0;
        std::string enemyTitle = "{0}"; // {0} is replaced by the enemy's name
    };
    void Show(const Facts& stage);
    /// Updates the progress of the missions.
    void Update();

private:
    void ShowEnemy(const Facts& stage);

    Ref<Label> txtCopyName, txtNameEmy, text_Fight_number;
    Ref<StarMissions> missionTip;
    Ref<CellItemList> itemView;
    Ref<Widget> iconEmy;
    Ref<CommonCell> cellEmy;
};

/// A stage of the main dungeon.
class PauseCopyInfo : public PauseInfo {
public:
    void SetData() override;

private:
    void OnStart() override;

    Ref<PauseStage> stage;
    Ref<Label> text_reward_exp, text_reward_gold;
};

class PauseCampaignInfo : public PauseInfo {
public:
    void SetData() override;

private:
    void OnStart() override;

    Ref<PauseStage> stage;
};

/// A stage of a side story.
class PauseGaidenInfo : public PauseInfo {
public:
    void SetData() override;

private:
    void OnStart() override;

    Ref<PauseStage> stage;
    Ref<Label> text_info;
};

/// The pause window of a battle, with information about the stage, settings, and buttons to continue or leave.
class GameSettingUIManager : public BaseISingleton<GameSettingUIManager> {
public:
    /// Opens the window, or closes it if it is open.
    void PauseClick();
    /// Opens the pause window, and stops the battle if the mode allows that.
    void BattleOpen();
    /// Closes the pause window, and lets the battle go on.
    void BattleClose();
    bool IsOpen() const { return root->Shown(); }
    /// Asks the player, then gives up the battle. If the battle is already decided, its result stays valid.
    void BattleExit();
    /// Closes the window and ends the battle as lost, unless it has ended already.
    void BattleExitImmediate();

    bool ignoreTimeScale = false; // true: the battle continues while the window is open
    std::string about; // template of the mode's PauseInfo; may be empty

private:
    void OnCreate() override;
    void OnDestroy() override;
    void InitUI();
    void onClickSetting();
    void onClickCopyInfo();
    void onClickLogOut();
    void OnTab(int32_t index);
    void ChangeMusicVolume(float value);
    void ChangeSoundVolume(float value);
    void onChangHDR(bool on);
    void OnAttackAutoRotateToTargetChange(bool on);
    void Pause(bool isPaused) const;

    Ref<Widget> root, btnInfo, panelSetting, aboutPlace;
    Ref<Label> title;
    Ref<PauseInfo> panelInfo;
    Ref<TabController> tableCtrl;
    Ref<Toggle> toggleHDR, attackAutoRotateToTarget;
    Ref<Slider> musicVolume, soundVolume;
};

}
