#pragma once

#include "data/dress/rules.h"
#include "platform/ui/widgets.h"
#include "ui/framework/cells/dressupcomcell.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

struct Base_dress_suit;
struct Base_ride;
struct User;
struct User_pet;
class HeroModel;
class RideModel;
class TabController;

/// The fitting room, in which the main role tries on costumes and mounts. If the player leaves with a new look, he is asked whether to buy
/// and keep it.
class DressUpController : public UIViewController<> {
public:
    static inline Ref<DressUpController> Instance; // null while the screen is closed

    bool IsDressEquiped(int32_t did) const;
    bool IsDressSuitEquip(int32_t dsid) const;
    /// Puts costumes on or takes them off.
    void OnClickOneKeyDressSuit(const DressRules::Look& list);
    void OnClickOneKeyUndressSuit(const DressRules::Look& list);
    bool isChanged() const { return ride_ || DressRules::IsChanged(lsEquipedDress_, lsEquipedDressOri_); }

    /// To be called before the screen closes. If the look has changed, asks whether to keep it and returns true; `goOn` is called after the
    /// answer.
    bool OnBeforeLeave(std::function<void()> goOn);
    /// Updates the list of costumes without scrolling.
    void UpdateUIData();
    /// Returns any argument, because without one the way back would open the main role's window instead of this screen.
    Any LeftWith() const override { return true; }

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnRecordsChanged() override { UpdateUIData(); }
    void ChangePage(int32_t part);
    void ShowList();
    void ShowMounts();
    void OnPickMount(int32_t row);
    void Ride(const Ptr<Base_ride>& mount);
    void Wear(const Ptr<Base_dress>& row);
    void TakeOff(const Ptr<Base_dress>& row);
    void OnClickBtnReset();
    void UpdateProperty();

    Ref<HeroModel> modelRole;
    Ref<TabController> tabController;
    Ref<TableView> dressController, suits, rides;
    Ref<Label> txtProperty;
    Ref<Widget> effects;

    DressRules::Look lsEquipedDressOri_, lsEquipedDress_; // the look when the screen opened, and the look that the figure tries on
    DressRules::Look dataList_;
    Ptr<Base_ride> ride_; // the mount that the figure tries, if it isn't the one that the main role rides
    int32_t currentPage_ = 1;
};

/// The icon of a costume. A click opens its details, a long press shows its attributes.
class DressComCell : public DressUpComCell<Base_dress> {
private:
    void UpdateUI() override;
    void OnClickCommonCell(Ref<CommonCell>) override;
    void ActiveLongPress();
};

/// A costume in the list of the fitting room.
class DressSuitListCell : public UIDataController<Base_dress> {
public:
    enum class State : int32_t { ForSale, Owned, Worn, Vip, CardDraw };
    /// Returns how the player can get the costume or, if the player has it, whether the figure in the fitting room wears it.
    static State GetSuitActive(const Base_dress& row);

private:
    void UpdateUI() override;
    void OnClickTry();
    void OnClickOneKeyEquip();

    Ref<Label> txtName, txtPrice, txtState;
    Ref<Widget> price;
    Ref<DressComCell> cell;
    Ref<Button> btn;
};

/// A row with a suit. All its costumes are put on together.
class DressSingleListCell : public UIDataController<Base_dress_suit> {
public:
    /// Returns the permanent costumes of a suit that the main role can wear.
    static DressRules::Look Dresses(const Base_dress_suit& suit);

private:
    void UpdateUI() override;
    void OnClickSuit();
    bool IsOn() const;

    Ref<Label> txtName, txtCount;
    std::vector<Ref<DressComCell>> conDressCells; // the index is the part of the body
    Ref<Button> btn;
};

/// The figure of a mount. It can only be clicked if the player has the mount.
class RideActiveCell : public UIDataController<Base_ride> {
public:
    std::function<void(Ptr<Base_ride>)> OnClickRide;
    bool CanClick() const { return canClick_; }

private:
    void UpdateUI() override;
    void UpdateUINull() override;
    void OnClick(const Touch&) override;

    Ref<RideModel> rideModel;
    Ref<Widget> active; // a lock in front of mounts that the player doesn't have
    bool canClick_ = false;
};

/// A window with the costumes for heroes of a career: `MainController::OpenUI("WingList", { .data = hero })`. Without an argument it is the
/// main role's career.
class WingController : public UIViewController<User_pet> {
private:
    void OnBeforeShow() override;
    void UpdateUI() override;

    Ref<TableView> tbView;
};

/// A window with the attributes of a costume, and buttons to buy it or to put it on.
class DressDetailController : public UIViewController<Base_dress> {
private:
    void UpdateUI() override;
    void OnRecordsChanged() override;
    void OnClickBuyDress();
    void OnClickEquipDress();
    bool isEquiped() const;

    Ref<Label> txtName, txtProp, txtInfo, txtReminder, txtSpar, txtProcess;
    Ref<CommonCell> dressComCell;
    Ref<Widget> conShop;
    Ref<Button> btnEquipped, btnBuy;
};
