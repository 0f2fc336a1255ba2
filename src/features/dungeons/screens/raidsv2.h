#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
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
    void OnClickSweepOne() { Sweep(1); }
    void OnClickSweepMax();
    void OnClickReset();
    void OnClickAction();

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
    Ref<Label> txtName, txtFightNum, txtAction, txtTick, txtGetExp, txtGetGold, txt_tip;
    Ref<Button> btnReset, btnSweepOne, btnSweepMax;
    Ref<CellItemList> itemListGet;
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
