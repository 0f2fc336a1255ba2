#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
struct Base_flourish;
struct Base_flourish_mask;
struct User;

/// A place on the map. First there is an enemy with a mask; after a victory the player can buy the mask.
struct WuLingMapCell_VO {
    enum Status : int32_t { Fight, Mask, Spent };

    int32_t index = 0, status = Spent, fight = 0; // fight: the recommended power
    Ptr<Base_flourish> baseData;
    Ptr<Base_flourish_mask> baseMask;
};

class WuLingMapCell : public Box {
public:
    /// Shows a place on the map: an enemy with a mask or, after the victory, the mask that can be bought.
    void SetData(Ptr<WuLingMapCell_VO> place);

    Signal<Ptr<WuLingMapCell_VO>> picked;

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { picked(vo); }

    Ref<Image> iconTypeBig, iconTypeSmall, iconHead;
    Ref<Label> txtName;
    Ptr<WuLingMapCell_VO> vo;
};

/// An article of a merchant. Some enemies become merchants after the player's victory.
struct WuLingShopCell_VO {
    std::string award, cost;
    bool isSold = false;
};

class WuLingShopCell : public UIDataController<WuLingShopCell_VO> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Label> txtName, txtMoney;
    Ref<Widget> sell, selectObj;
};

/// The contest of masks: a map with masked enemies. After a victory the player can buy the enemy's mask, which permanently improves the
/// main role. Some enemies are merchants instead.
class WuLing : public UIViewController<> {
public:
    void OnClickFight();
    /// Replaces the whole map with a new one.
    void OnClickReset();
    /// Keeps the map, but gives other masks to the enemies that aren't beaten yet.
    void OnClickRefresh();
    void OnClickHelp();
    void OnClickGood(int32_t row);
    void OnClickBuy();
    void OnClickClose();
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void InitCB();
    void OnUser(Ptr<User>);
    void BuildMap();
    void ShowResets();
    void OnClickMap(Ptr<WuLingMapCell_VO> place);
    void ShowReady();
    void InitShop();
    void ShowShop();
    void ShowGood();
    void ToFight();
    void Pay(const Ref<Button>& button, const char* request, const std::string& price);

    Ref<Widget> mapCont, readyFight, shop;
    Ref<Label> txtResetNum, txtName, txtPowerMy, txtPowerFight, txtTip, txtAction, txtAsk, txtMoney;
    Ref<CommonCell> icon;
    Ref<CellItemList> itemView;
    Ref<List> goods;
    Ref<Button> btnUpdata, btnReset, btnBuy;
    std::vector<Ref<WuLingMapCell>> listCell;
    Ptr<WuLingMapCell_VO> chosen_;
    int32_t good_ = 0; // the index of the chosen article in the merchant's list
};

/// The window to buy a mask.
class WuLingTipBuy : public UIViewController<WuLingMapCell_VO> {
public:
    void OnClickBuy();
    void OnClickClose();

private:
    void UpdateUI() override;

    Ref<Image> icon;
    Ref<Label> txtName, txtProperty, txtMoney;
    Ref<Button> btnBuy;
};
