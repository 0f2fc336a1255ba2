#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class DigGem_panelDig;
struct DigGem_voCellList;

/// A level of the dig in the list, with what it costs to enter.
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

/// Gem digging, a mode of the hall of challenges: a list of levels, and the map of the one that the player is in.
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
    Ptr<DigGem_voCellList> level_; // whose map shows
};
