#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"

class CellItemList;
struct User_buyback;

/// The list of awards that the player has missed on the last days and can still buy.
class MissionGetBack : public List {
public:
    /// Updates the list. Awards that can still be bought come first, the latest at the top.
    void updataUI();

private:
    void OnCreate() override;
};

class MissionCellBuyBack : public Cell {
public:
    void Show(const Any& given) override;

private:
    void OnClickButton();

    Ref<Label> txt_title, txt_spr, txtNum;
    Ref<Button> btnGet;
    Ref<Image> icoMonsy;
    Ref<Widget> isGetIcon;
    Ref<CellItemList> awardCell;
    Ptr<User_buyback> VO;
    int32_t moneyCost = 0;
    ClickGuard guard_ { 1 };
};
