#pragma once

#include "core/managers.h"
#include "platform/ui/widgets.h"

class CellItemList;
class CommonCell;
class TabController;

namespace M::Battle {

class StarMissions;

/// Whether the fight needs the player's hands, as it isn't left to the automatic.
bool IsSteered();

/// What a pause tells of the present battle. Each mode that has something to tell derives a panel.
class PauseInfo : public Component {
public:
    virtual void SetData() { }
};

/// What the panels of stages have in common: the stage, its missions, its awards and who waits there.
class PauseStage : public Component {
public:
    /// The columns of a stage's row that it shows.
    struct Facts {
        std::string name, awardShow, eid;
        int32_t fightAdvice = 0;
        std::string enemyTitle = "{0}"; // with the enemy's name in it
    };
    void Show(const Facts& stage);
    /// How far the missions have come.
    void Update();

private:
    void ShowEnemy(const Facts& stage);

    Ref<Label> txtCopyName, txtNameEmy, text_Fight_number;
    Ref<StarMissions> missionTip;
    Ref<CellItemList> itemView;
    Ref<Widget> iconEmy;
    Ref<CommonCell> cellEmy;
};

/// A stage of the stage map.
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

/// The window of a paused battle: about the stage, settings, and the ways out.
class GameSettingUIManager : public BaseISingleton<GameSettingUIManager> {
public:
    /// Opens the window, or closes it.
    void PauseClick();
    void BattleOpen();
    void BattleClose();
    bool IsOpen() const { return root->Shown(); }
    /// Gives the battle up, after a question. The result of a battle that is over stands.
    void BattleExit();
    void BattleExitImmediate();

    bool ignoreTimeScale = false; // the battle goes on behind it
    std::string about; // the template of this mode's PauseInfo, if it has one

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
