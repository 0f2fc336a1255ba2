#pragma once

#include "data/shop/marketgoods.h"
#include "data/shop/openshop.h"
#include "platform/ui/widgets.h"
#include "ui/common/things/shopcell.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <set>

class EBuyCell;
class TabController;
struct Base_vip;
enum class Renewal : int32_t;

/// The pages of the common shop.
enum class ExchangeCommonCellType : int32_t { Hot, Item, Clothes, Horse };

/// An article in one of the shops.
class EItemCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<ShopCell> shopCell;
};

/// The selected article with its price.
struct EItemCellData {
    explicit EItemCellData(Ptr<ExchangeItemData> item);

    Ptr<ExchangeItemData> data;
    Ptr<CommonCellData> thing;
    std::string name;
    int32_t num = 1;
    int64_t money = 0; // the price for the whole number of items
};

/// The exchange: several shops, which take all currencies except real money. The argument may be an ExchangeOpenVO.
class Exchange : public UIViewController<> {
public:
    /// Checks whether the selected goods can be bought, and then asks the player to confirm the purchase.
    void onClickBuy();
    /// Pays for new goods in the open shop.
    void Refresh();
    /// Returns the argument with which the screen opens again with the same shop.
    Any LeftWith() const override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnAfterHide() override;
    void OnDisable() override { ShowCurrency(0); }
    void ListChoose(const std::string& typeOpen);
    void OnClickTab(int32_t index);
    void SetPaging(ExchangeCellType paging);
    void SetCommonPaging(int32_t page);
    void AskFor(ExchangeCellType shop, Renewal renewal);
    void Show(std::vector<Ptr<ExchangeItemData>> items);
    void ShowFetched(const std::vector<Ptr<ExchangeItemData>>& items);
    void ShowRefreshes();
    void ShowGuildSale();
    void ShowCurrency(int32_t key);
    void RefreshHander();
    void SeeNews();
    void OnChangeUser();
    void OnPick(int32_t index);
    void Choose(Ptr<EItemCellData> chosen);
    void AskToBuy();
    void ConfirmPurchase();
    void OnBought(const json::object& reply);
    void OnClickSeveral();
    void OnBoughtSeveral();
    void BuyRanking(int32_t count, const Ref<GameObject>& dialog);
    void ReFreshOnce(const Ptr<ExchangeItemData>& item);
    int32_t Allowed() const;

    Ref<TabController> tabCont, commonTabs;
    Ref<List> list;
    Ref<Widget> refreshCont, bar;
    Ref<Label> RefreshTime, RefreshMoney, RefreshNumTxt, txt_guildSale, txtAsk, txtMoney;
    Ref<Image> moneyType;
    Ref<Button> btn_refresh, btnBuy, btnSeveral, tabPoint;
    Ref<EBuyCell> buyCell;
    ExchangeCellType curPaging = ExchangeCellType::Silver;
    int32_t commonCurPaging = 0, currency_ = 0, vipLv_ = 0;
    std::set<ExchangeCellType> loading_;
    std::vector<Ptr<ExchangeItemData>> items_;
    Ptr<EItemCellData> currBuyCell;
};
