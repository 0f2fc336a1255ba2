#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <set>

class AttributeRows;
class CommonCell;
struct User_pet_star_item;

/// The window that refines a star part to the next level, which may fail. Lucky stones raise the chance; another kind of stone keeps the
/// level after a failure.
class HeroStarRefine : public UIViewController<User_pet_star_item> {
private:
    void OnCreate() override;
    void UpdateUI() override;
    void ChangeValue();
    void OnRecordsChanged() override;

    void ShowCosts();
    void ShowChance();
    void OnChangeToogle();
    void OnClickUseLuck();
    void ShowKeeping();
    void OnClickEnter();
    void OnClickHelp();
    void OnRefined(const json::object& reply);
    /// Returns the parts that can be used up to refine this one: those of the same hero, place and quality that are neither worn nor
    /// refined.
    std::vector<Ptr<User_pet_star_item>> Materials() const;
    bool IsKept() const;

    Ref<CommonCell> cellStar, cellLuckStone, cellBall, cellStarItem;
    Ref<AttributeRows> txtNextPro;
    Ref<Label> txtLv, txtDownLv, txtPercent, txtLuckName, txtStarItemName, txtBallName, txtLuckNum, txtStarItemNum, txtBallNum, txtGoldNum,
        txtSoulNum;
    Ref<Widget> objLuck, objStone, objStarItem;
    Ref<Toggle> toggle;
    Ref<Bar> chance;
    Ref<Button> btnUse;
    Ptr<Base_pet_refine> baseRefine;
    int32_t luckStoneNum = 0, needLuckNum = 0;
};

struct HeroStarResetCellVo {
    Ptr<User_pet_star_item> data;
    bool isSelect = false;
};

class HeroStarResetCell : public UIDataController<HeroStarResetCellVo> {
private:
    void UpdateUI() override;
    void UpdateUINull() override;

    Ref<CommonCell> cell;
    Ref<Widget> selectObj;
};

/// The window that breaks star parts down into souls, the currency for new ones.
class HeroStarReset : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override { UpdateUI(); }
    void UpdateUI();
    void OnPick(int32_t row);
    void OnClickQuality(int32_t quality);
    int32_t Souls() const;
    void ShowSouls();
    void OnClickReset();
    void Resolve();

    Ref<List> list;
    Ref<Label> txtSoul;
    Ref<Widget> btnReset;
    std::vector<Ref<Widget>> toggles; // a button for each quality, from 1
    std::vector<Ptr<HeroStarResetCellVo>> dataList;
    std::set<int32_t> chosen_; // ids of the selected parts, which stay selected when the list is updated
    std::set<int32_t> qualities_;
};
