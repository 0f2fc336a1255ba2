#pragma once

#include "features/activities/model/seventask.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
struct Base_seven;

/// A task of a day.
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

/// The offer of a day.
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
    int32_t serverShopNum_ = 0, userShopNum_ = 0; // how many are left for everybody, and for the player
};

/// A reward box that shows the thing in it.
class SliderBoxsCellCrazy : public SliderBoxsCell {
public:
    void SetContent(const BoxOfBar& box, int32_t curNum) override;
    bool Press() override;

private:
    void OnCreate() override;

    Ref<CommonCell> commonCell;
    Ref<Widget> itemBg1; // itemBg1: the frame of a box that is reached
};
