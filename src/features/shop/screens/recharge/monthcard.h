#pragma once

#include "features/shop/screens/recharge/purchase.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;

/// A card that gives the player an award every day.
class ChargeCardView : public Column {
public:
    /// What is shown on a card.
    struct Content {
        std::string title, info, price;
        std::string awardFirst, awardDay; // award texts: the award for the purchase, and that of each day
        bool isForSale = false, isOwned = false, isCollected = false;
    };
    void SetContent(const Content& content);

    Signal<> buy, collect;
    Ref<Button> btnBuy, btnGet;

private:
    void OnClickBuy() { buy(); }
    void OnClickGet() { collect(); }

    Ref<Label> txtName, txtInfo;
    Ref<Widget> boxFirst;
    Ref<CellItemList> listFirst, listCell;
};

/// The screen with the monthly card and the permanent card. Names in this class follow those of the server.
class MonThCardHarge : public UIViewController<> {
public:
    void RechargeMonthCard() { Buy(cardMonthC); }
    void RechargeExtremeCard() { Buy(cardExtremeC); }
    void OnClickGetMth();
    void OnClickGetFor();
    void OnClickVIP();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeShow() override;
    void OnAfterHide() override;
    void SetStatus(const json::object& reply);
    void Redraw();
    void Buy(const Ptr<Base_charge>& card);
    void Collect(int32_t type, bool isOwned, bool isCollected);

    Ref<ChargeCardView> month, forever;
    Ptr<Base_charge> cardMonthC, cardExtremeC;
    std::string awardFirst_Month, awardDay_Month, awardFirst_Forver, awardDay_Forver;
    bool isShowBuy_Month = false;
};
