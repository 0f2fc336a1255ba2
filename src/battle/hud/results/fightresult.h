#pragma once

#include "battle/hud/results/fightendvo.h"
#include "platform/ui/widgets.h"

namespace M::Battle {

class FRBtn;
class FightResultCommon;

/// What a button of a result panel does.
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

struct BtnData {
    Ref<Button> btn;
    ResultBtnState state = ResultBtnState::ToTownNoData;
    bool grey = false; // a click only says why
    bool isShow = true;
};

/// The one place that carries out a result button.
class FightResult {
public:
    static void OnResultBtn(ResultBtnState state);
    static std::string State2Str(ResultBtnState state);
    static void TipInGrey(const BtnData& data);
};

/// A part of a result. It is hidden until the final record is there.
class FRPart : public Component {
public:
    virtual void Init(Ptr<const FightEndVo> record) { vo = std::move(record); }
    virtual void Reset(Ptr<const FightEndVo> record) { vo = std::move(record); }
    virtual void Close() { }

    Ref<FightResultCommon> frBase;
    Ptr<const FightEndVo> vo;
};

/// The contents: a panel of victory or defeat.
class FRContent : public FRPart { };

/// An addition to the contents, such as a film of the stars: it is part of their template.
class FRTip : public FRPart { };

/// The row of buttons below them.
class FRBtn : public FRPart {
public:
    virtual void ResetBtn(Ptr<const FightEndVo> record) { vo = std::move(record); }
};

/// The frame of a result: contents and buttons, each from a template of its own. It fills its parent.
class FightResultCommon : public Component {
public:
    static Ref<FightResultCommon> Make(const Ref<Widget>& parent);

    void Init(Ptr<const FightEndVo> record);
    /// The server has answered.
    void Reset(Ptr<const FightEndVo> record);
    /// The contents have shown all they had: the buttons come.
    void ResetBtn(Ptr<const FightEndVo> record = {});
    void Close();

    std::string uiWin, uiLose, uiBtn; // templates; without `uiLose` a defeat shows `uiWin`
    bool hideBtn = false; // until the contents say so
    Ptr<const FightEndVo> vo;

private:
    std::vector<Ref<FRTip>> Tips() const;

    Ref<FRContent> content;
    Ref<FRBtn> btns;
};

/// The usual buttons. While the server is silent, one of them counts down; after that the player may leave without its answer.
class FRBtnCommon : public FRBtn {
public:
    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;
    void ResetBtn(Ptr<const FightEndVo> record) override;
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
    double keysFrom_ = 0; // in game time; keys that are pressed earlier were meant for the fight
    RoutineHandle hold_;
};

}
