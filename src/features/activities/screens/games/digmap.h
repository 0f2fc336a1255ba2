#pragma once

#include "features/activities/model/digcell.h"
#include "platform/data.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
class DigGem_panelDig;
class Sparks;

/// A level of the gem digging game, with the player's record of it.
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

    bool isEmeny = true; // true: enemies show their faces; false: they are hidden in boxes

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
    std::vector<Ref<Widget>> boxs; // the box of an ordinary enemy, and that of a boss
    Ref<Image> objDiging;
    Ref<Sparks> earth;
    Ref<Label> txtGet, txtNeedNum;
    Ref<CommonCell> itemCell;
    Ptr<DigGem_voCellList> vo_;
    Ref<DigGem_panelDig> panel_;
    int32_t index_ = 0;
    ClickGuard guard_ { 2 };
};

/// The map of one level, and the number of shovels left.
class DigGem_panelDig : public Row {
public:
    void SetData(Ptr<DigGem_voCellList> level);

    int32_t boxesFrom = INT32_MAX; // id of the first level in which enemies are hidden in boxes
    bool isPlayAnim = false; // true while a dig waits for the server's reply, except for a free prize; no other cell can be clicked then
    Signal<> closed; // called when the level is over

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
