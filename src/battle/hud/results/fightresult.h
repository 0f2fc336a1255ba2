#pragma once

#include "battle/hud/results/fightendvo.h"
#include "platform/ui/widgets.h"

namespace M::Battle {

class FRBtn;
class FightResultCommon;

/// The action of a button on a result panel.
enum class ResultBtnState : int32_t {
    ToTownNoData,
    ToTown,
    ToCopy,
    NextCopy,
    ReFight,
    ToArena,
    WorldBoss,
    BossGuild,
    ReFightBossGuild,
    Wulin,
    Reward,
    Tower,
    NextTower,
    ToLadder,
    Rank,
    TeamBoss,
    Guild,
    GuildTrain,
    Equip,
    Rider,
    Skill,
    Share,
    Card,
    Hero,
    Rune,
    God,
    Pet,
    Shop,
    Grey,
    ActiveCopy,
    ActiveList,
    ReTower,
    Gaiden,
    GaidenReFight,
    GaidenNextCopy,
    Famous,
    Campaign,
    Maid,
    Bay,
    Wild,
    Mine
};

/// A button of a result panel, with its action.
struct BtnData {
    Ref<Button> btn;
    ResultBtnState state = ResultBtnState::ToTownNoData;
    bool grey = false; // true: a click only shows why the button can't be used
    bool isShow = true;
};

/// Performs the actions of all buttons on result panels.
class FightResult {
public:
    static void OnResultBtn(ResultBtnState state);
    /// Returns the caption of a button with this action.
    static std::string State2Str(ResultBtnState state);
    /// Tells the player why a grey button can't be used.
    static void TipInGrey(const BtnData& data);
};

/// A part of a result panel. Init is called at the end of the battle, when only victory or defeat is known, and Reset when the server has
/// answered.
class FRPart : public Component {
public:
    virtual void Init(Ptr<const FightEndVo> record) { vo = std::move(record); }
    virtual void Reset(Ptr<const FightEndVo> record) { vo = std::move(record); }
    virtual void Close() { }

    Ref<FightResultCommon> frBase;
    Ptr<const FightEndVo> vo;
};

/// The main part: a panel for victory or defeat.
class FRContent : public FRPart { };

/// An addition to the main part, such as the animation of the stars. It belongs to the same template.
class FRTip : public FRPart { };

/// The row of buttons below the main part.
class FRBtn : public FRPart {
public:
    virtual void ResetBtn(Ptr<const FightEndVo> record) { vo = std::move(record); }
};

/// The frame of a result panel. Its main part and its buttons have separate templates. It fills its parent widget.
class FightResultCommon : public Component {
public:
    static Ref<FightResultCommon> Make(const Ref<Widget>& parent);

    /// Creates the parts of the panel. Called at the end of the battle, when only victory or defeat is known.
    void Init(Ptr<const FightEndVo> record);
    /// Passes the final data to all parts of the panel. Called when the server has answered.
    void Reset(Ptr<const FightEndVo> record);
    /// Shows the buttons. Called when the main part has finished its animations. `record` is used only if the panel has no data yet.
    void ResetBtn(Ptr<const FightEndVo> record = {});
    /// Ends countdowns and callbacks of the main part and the buttons. Called before the player leaves the panel.
    void Close();

    std::string uiWin, uiLose, uiBtn; // names of templates; if uiLose is empty, a defeat shows uiWin
    bool hideBtn = false; // true: hides the buttons until ResetBtn is called
    Ptr<const FightEndVo> vo;

private:
    std::vector<Ref<FRTip>> Tips() const;

    Ref<FRContent> content;
    Ref<FRBtn> btns;
};

/// The usual buttons. While the server hasn't answered, one of them shows a countdown. After that, the player can leave without an answer.
class FRBtnCommon : public FRBtn {
public:
    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;
    void ResetBtn(Ptr<const FightEndVo> record) override;
    /// Performs the action of a button. Further clicks are ignored for two seconds, until the next screen has opened.
    void OnClick(const Ref<Button>& button);

private:
    static constexpr int32_t TIME_HOLD = 10;
    static constexpr double quietSeconds = 0.8;

    void OnCreate() override;
    void OnDisable() override;
    void OnHotkey(Key key);
    void OnEnter() { OnKey(btnY1); }
    void OnKey(const Ref<Button>& button);
    void OnBack() { Press(btnR1); }
    void Press(const Ref<Button>& button);
    void OnClickR1() { OnClick(btnR1); }
    void OnClickY1() { OnClick(btnY1); }
    void OnClickY2() { OnClick(btnY2); }
    void Hide();
    Routine Hold();
    void Unlock() { isCanClickFight = true; }
    std::vector<BtnData> ConfigBtn() const;
    void AddCopyButtons(std::vector<BtnData>& all) const;
    void AddTowerButtons(std::vector<BtnData>& all) const;
    void ViewBtn();
    void ViewTip();
    static void ViewOnceBtn(const BtnData& data);

    Ref<Button> btnR1, btnY1, btnY2;
    std::vector<BtnData> listBtnData;
    bool isCanClickFight = true;
    double keysFrom_ = 0; // keys that are pressed before this time are ignored, as they were meant for the fight
    RoutineHandle hold_;
};

}
