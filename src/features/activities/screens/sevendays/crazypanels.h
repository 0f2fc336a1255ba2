#pragma once

#include "features/activities/model/seventask.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
struct Base_seven;

/// A row with one task of a day.
class ActivityCrazyCell : public UIDataController<ActivityCrazyPanelData> {
private:
    void UpdateUI() override;
    void OnClickGoto();
    void OnClickCharge();
    void OnClickGet();

    Ref<Label> txtTitle, txtNum;
    Ref<Bar> slider;
    Ref<CellItemList> viewAward;
    Ref<Button> btnGoto, btnCharge, btnGet;
    Ref<Widget> btnOut, completeImg;
};

/// A page with the reduced article of a day.
class ActivityCrazyPanelT : public Column {
public:
    void SetContent(const Ptr<Base_seven>& page);

private:
    void OnClickBuy();
    bool IsPast() const;

    Ref<Label> txtLeft, txtRight, txtTitle, txtInfo, txtOld, txtNew;
    Ref<CellItemList> viewAward;
    Ref<Button> btn_buy;
    Ptr<Base_seven> page_;
    int32_t serverShopNum_ = 0, userShopNum_ = 0; // the number that is left for all players, and that this player may still buy
};

/// A reward box that shows a picture of its content.
class SliderBoxsCellCrazy : public SliderBoxsCell {
public:
    void SetContent(const BoxOfBar& box, int32_t curNum) override;
    bool Press() override;

private:
    void OnCreate() override;

    Ref<CommonCell> commonCell;
    Ref<Widget> itemBg1; // the frame of a box whose goal is reached
};
