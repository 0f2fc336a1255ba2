#pragma once

#include "features/activities/model/digcell.h"
#include "platform/data.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
class DigGem_panelDig;
class Sparks;

/// A level of the dig, and the player's record of it while it is open.
struct DigGem_voCellList {
    explicit DigGem_voCellList(Ptr<Base_experience_dig> row);
    void Refresh();

    Ptr<Base_experience_dig> baseData;
    Ptr<User_experience_dig> user; // null while the level isn't open
};

/// A cell of the dig map. It is covered with earth until the player digs there.
class DigGem_cellMap : public Box {
public:
    void SetData(Ptr<DigGem_voCellList> level, int32_t index, Ref<DigGem_panelDig> panel);

    bool isEmeny = true; // guards show their faces; otherwise they sit in boxes

private:
    void UpdateUI();
    void ShowContent(const DigCell& cell);
    void Choose();
    void AskForShovels(int32_t needed);
    void CallDig();
    void OnDug(const json::object& reply);
    void EventAnimComp();
    void Unlock();

    Ref<Widget> bg, imgShow, costs;
    std::vector<Ref<Widget>> boxs; // of a guard, and of the one that leads them
    Ref<Image> objDiging;
    Ref<Sparks> earth;
    Ref<Label> txtGet, txtNeedNum;
    Ref<CommonCell> itemCell;
    Ptr<DigGem_voCellList> vo_;
    Ref<DigGem_panelDig> panel_;
    int32_t index_ = 0;
    ClickGuard guard_ { 2 };
};

/// The map of one level, with the shovels that are left.
class DigGem_panelDig : public Row {
public:
    void SetData(Ptr<DigGem_voCellList> level);

    int32_t boxesFrom = INT32_MAX; // the level from which guards sit in boxes
    bool isPlayAnim = false; // a cell waits for its reply; the others can't be clicked
    Signal<> closed; // the level is over

private:
    void OnCreate() override;
    void UpdateUI();
    void OnValueChanged();
    void ShowShovels();
    void OnClickEnd();
    void CallEnd();

    Ref<Grid> contMap;
    Ref<Label> txtLayer, txtNum;
    Ref<Bar> barNum;
    Ref<CellItemList> contGems;
    std::vector<Ref<DigGem_cellMap>> listMap;
    Ptr<DigGem_voCellList> vo;
    ClickGuard guard_ { 2 };
};
