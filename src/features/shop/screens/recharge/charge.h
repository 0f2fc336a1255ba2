#pragma once

#include "features/shop/screens/recharge/purchase.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class PictureRun;
class VipLvView;
struct Base_charge_ads;

/// An offer of the pearl shop.
class ChargeCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Image> icon;
    Ref<Label> txtSpar, info, price;
};

/// The shop that sells pearls for real money.
class Charge : public UIViewController<> {
public:
    void OnClickVIP();
    void OnClickOpenMthCard();
    void OnClickFirstCharge();
    /// Asks for orders that were paid but not credited, at most once a minute.
    void OnClickBtnHant();
    /// Closes the screen and opens the daily missions.
    void onEnter();

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnAfterHide() override;
    void OnRecordsChanged() override;
    void OnClickBuy(int32_t index);
    void OnCredited(const json::object& reply, recharge::Credit credit);
    void ShowChargeAwards(const json::object& reply);
    void onClickPic(int32_t index);

    Ref<List> list;
    Ref<VipLvView> vipLvView;
    Ref<PictureRun> pictureRun;
    Ref<Button> btnFirstCharge;
    std::vector<Ptr<Base_charge_ads>> ads_;
    int32_t vipOri = 0; // the VIP level before the purchase
    static inline int32_t chargeCheckTime = 0;
};
