#pragma once

#include "ui/framework/views/uiviewcontroller.h"

#include <functional>

class CellItemList;
class CommonCell;
class Sparks;
struct Base_plan_egg;

struct EggGameCellVo {
    Ptr<Base_plan_egg> baseData;
    int32_t pid = 0;
};

/// An egg of the egg game, with its possible prizes and the price for breaking it.
class EggGameCell : public UIDataController<EggGameCellVo> {
public:
    /// Plays the animation: the egg shakes and breaks, and a new egg appears.
    void Break();
    static constexpr double BreakSeconds = 0.9; // from the start of the animation until the prize should be shown

    std::function<void(const Ptr<EggGameCellVo>&)> OnClickBtn;

private:
    void UpdateUI() override;
    void SetListCells();
    void UpdateFreeTime();
    void Burst();
    void OnClickCostBtnFunc() { OnClickBtn(data); }
    void OnClickFreeBtnFunc() { OnClickBtn(data); }

    Ref<CommonCell> trans_cell;
    Ref<Button> btn_cost, btn_free;
    Ref<Label> txt_cost, txt_allFree, txt_free, txt_time;
    Ref<Image> img_cost, img_free, imgEgg;
    Ref<Widget> obj_freeCondition, obj_freeAll, shine;
    Ref<Sparks> shells;
    std::vector<Ref<CellItemList>> listMayGets;
};

/// An exchange rate of the egg game.
struct EggGameExchangeVo {
    std::string orginData, exchangeData; // what the player gives and gets; each is one entry of an award text
};

class EggGameExchange : public UIDataController<EggGameExchangeVo> {
private:
    void UpdateUI() override;

    Ref<Label> txt_orgin, txt_exchange;
    Ref<Image> img_orgin, img_exchange;
};
