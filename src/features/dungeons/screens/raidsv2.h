#pragma once

#include "features/shop/model/prompts.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class Countdown;
class RaidsInfoCell;
struct CopySweepBtnStatusVO;

/// What the sweep screen opens with: a stage to sweep, or only what a sweep has brought.
struct RaidsV2VO {
    enum Type : int32_t { Results, Panel };

    RaidsV2VO() = default;
    /// Of a stage's record: User_copy or User_copyactivity_outcast.
    RaidsV2VO(Type openType, const Any& record, std::string awardNeed = "");

    int32_t dataType = 0; // 0 main dungeon, 1 side stories
    int32_t cid = 0;
    Type openType = Results;
    std::vector<std::string> awardShowArr; // one for each time
    int32_t exp = 0, gold = 0;
    std::string name, award, awardNeed;
};

/// Sweeping a stage for what the player lacks. What comes of it is revealed one time after the other.
class RaidsV2 : public UIViewController<RaidsV2VO> {
public:
    /// Reveals what a sweep of the stage `name` has brought, without offering another one.
    static void ShowResults(std::string name, std::vector<std::string> awards);
    void OnClickSweepOne() { Sweep(1); }
    void OnClickSweepMax();
    void OnClickReset();
    void OnClickAction();
    void OnClickTick() { AddRaids::Ask(); }

private:
    void OnCreate() override;
    void OnAfterHide() override;
    void UpdateUI() override;
    void DrawPanel();
    void ShowNeed();
    CopySweepBtnStatusVO Status() const;
    void Sweep(int32_t times);
    void Reset();
    void Play(std::vector<std::string> awards);
    void Reveal();
    void Finish();

    Ref<List> tbView;
    Ref<Widget> objGetWayPanel, objGetAward, objSweepEnd;
    Ref<Label> txtName, txtFightNum, txtAction, txtTick, txtGetExp, txtGetGold, txtRecovery, txt_tip;
    Ref<Button> btnReset, btnSweepOne, btnSweepMax;
    Ref<CellItemList> itemListGet;
    Ref<RaidsInfoCell> total;
    Ref<Countdown> recovery;
    std::vector<std::string> dataList, dataListOld; // shown, and still to come
};

/// What one time has brought, the rarest first.
class RaidsCellV2 : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txtNum;
    Ref<CellItemList> listCell;
};

/// A summary of awards: experience and gold as numbers, and then the things.
class RaidsInfoCell : public Row {
public:
    /// `index`: how many times it took.
    void Show(int32_t index, const std::string& award);

private:
    Ref<Label> numText, goldExp;
    Ref<CellItemList> listCell;
};
