#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

class AttributeRows;
class CommonCell;
struct User_pet_star_item;

/// Raises a star part, with some luck. Stones buy more of it, or keep the level if it fails.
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
    /// Unworn, unrefined, and alike.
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

/// Breaks star parts down into souls.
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
    std::vector<Ref<Widget>> toggles; // by quality, from 1
    std::vector<Ptr<HeroStarResetCellVo>> dataList;
    std::set<int32_t> chosen_; // parts that the player chose; they stay chosen when the list is drawn anew
    std::set<int32_t> qualities_;
};
