#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class DigGem_panelDig;
struct DigGem_voCellList;

/// A level in the list of the gem digging game, with the price to enter it.
class DigGem_cellList : public UIDataController<DigGem_voCellList> {
private:
    void OnCreate() override;
    void UpdateUI() override;
    void Redraw();
    void ShowButton();
    void Choose();

    Ref<CellItemList> itemList;
    Ref<Label> txtTitle, txtInfo;
    Ref<Image> imgLevel;
    Ref<Button> btn;
};

/// The gem digging game, one of the challenges: a list of levels, and the map of the level that the player has entered.
class DigGems : public UIViewController<> {
public:
    static Ref<DigGems> instance();
    void OpenDigMap(const Ptr<DigGem_voCellList>& vo);
    void OnClickBackList();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeShow() override;
    void OnBeforeHide() override;
    Any LeftWith() const override { return level_; }
    void UpdateUI();
    void ClickHelp();

    Ref<Widget> objMane;
    Ref<List> objList;
    Ref<DigGem_panelDig> objDiging;
    Ptr<DigGem_voCellList> level_; // the level whose map is open; null while the list is shown
};
