#pragma once

#include "features/shop/screens/recharge/purchase.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class HeroModel;

/// The gift for the first recharge, and offers to begin with.
class FirstRecharge : public UIViewController<> {
public:
    /// Claims the gift, or leads to the pearl shop.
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
    Ref<Widget> obj_charge; // the offers
    Ref<CellItemList> view; // the gift
    Ref<HeroModel> hero;
    Ptr<Base_charge> cardExtremeC, cardMonthC, cardSixC;
};

/// Tells players who never bought anything about the gift. Once they have, they can claim it here.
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
