#pragma once

#include "features/shop/screens/recharge/purchase.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class HeroModel;

/// The screen with the gift for the player's first recharge, and some cheap offers.
class FirstRecharge : public UIViewController<> {
public:
    /// Claims the gift, or opens the pearl shop if the player hasn't bought anything yet.
    void OnClickRecharge();
    void RechargeExtremeCard() { Buy(cardExtremeC); }
    void RechargeMonthCard() { Buy(cardMonthC); }
    void RechargeSixCard() { Buy(cardSixC); }

private:
    void OnBeforeShow() override;
    void updataUI();
    void Buy(const Ptr<Base_charge>& offer);
    void OnCredited(int32_t type, const json::object& reply);

    Ref<Button> btn_get, btnExtreme, btnMonth, btnSix;
    Ref<Widget> obj_charge; // the part with the offers
    Ref<CellItemList> view; // the content of the gift
    Ref<HeroModel> hero;
    Ptr<Base_charge> cardExtremeC, cardMonthC, cardSixC;
};

/// A window that advertises the gift to players who have never bought anything. After the first purchase they can claim it here.
class ActivityFirstImpulse : public UIViewController<> {
public:
    void OnClickRecharge();
    void OnClickGetAward();

private:
    void OnBeforeShow() override;
    void ShowGift();
    void updataUI();

    Ref<Button> btnCharge, btnGet;
    Ref<CellItemList> view;
    Ref<HeroModel> hero;
    Ref<Label> txtHero;
    Ref<class QualityImage> img_quality;
};
