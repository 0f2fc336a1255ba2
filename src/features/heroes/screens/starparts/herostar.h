#pragma once

#include "data/heroes/starpartsport.h"
#include "ui/framework/effects/followobj.h"
#include "ui/framework/views/uiviewcontroller.h"

class AttributeRows;
class CommonCell;
class RedNodeController;
class HeroStarScene;
class TabController;
class WaterCtrl;
struct User_pet;
struct User_pet_star_item;

/// The icon of a star part that is worn or being dragged.
class HeroStarCell : public FollowObjRes {
public:
    void SetData(Ptr<User_pet_star_item> part);
    const Ptr<User_pet_star_item>& Data() const { return data; }

private:
    Ref<CommonCell> cell;
    Ref<Label> txtLv;
    Ptr<User_pet_star_item> data;
};

/// A star part in the bag, which can be dragged to its place.
class HeroStarItemCell : public UIDataController<User_pet_star_item> {
private:
    void UpdateUI() override;
    void UpdateUINull() override;

    Ref<FollowObjDrag> drawObj;
    Ref<CommonCell> cell;
    Ref<RedNodeController> redNode;
};

/// A row with the number of worn parts of one hero and their effect. A click shows more details.
class HeroStarPropertyCell : public UIDataController<HeroStarPropertyCellVO> {
private:
    void UpdateUI() override;
    void OnClick(const Touch&) override;
    bool TakesPress() const override { return true; }

    Ref<CommonCell> cell;
    Ref<Label> txtName, txt1;
};

/// The screen of the star parts, with six places around a figure and a bag. If enough parts of one hero are worn, that hero supports the
/// player in battle.
class HeroStar : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnAfterHide() override;
    void OnDestroy() override;
    void OnChangeValue();

    void OnClickTab(int32_t page);
    void OnClickStar(int32_t page);
    void OnPick(int32_t row);
    void OnClickReset();
    void ShowSlots();
    void ShowBag();
    void ShowSets();
    void ShowHero();
    void OnClickWorn(const Ptr<User_pet_star_item>& part);
    void AddEffEquip(int32_t pos);
    void ShowChanges();
    void Equip(bool isPut, const Ptr<User_pet_star_item>& part);

    Ref<TabController> tabCtrl;
    Ref<List> bag;
    Ref<List> sets;
    Ref<AttributeRows> total;
    Ref<WaterCtrl> water; // shows how many of the six places are filled
    Ref<HeroStarScene> scene;
    Ref<Widget> txtNoSet;
    Ref<Label> txtCall;
    std::vector<Ref<FollowObjTarget>> starCellTagers; // the six places
    std::vector<Ref<Widget>> listEff; // for each place: the mark for a new part that fits there
    int32_t currTab = 0, playNum = 0;
    bool isPut = false, hasCalled_ = false;
    std::array<int32_t, 6> worn_ {}; // for each place: id of the part at the last update
};
