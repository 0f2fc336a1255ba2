#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

struct Base_point_shop;
struct ShopCellContent;

/// The shop where players spend the points that they got for shares of prizes. It is a part of the snatch panel, and the page
/// "PointShop".
class PointShopController : public Column {
public:
    /// Called when it is about to show: fills it with the goods on sale, and drops the selection.
    void newOnBeforeShow();

    /// Without the button that leads to the prizes, because they are behind the shop.
    bool isEmbedded = false;

private:
    void OnCreate() override;
    void ShowGoods();
    void SetPointText();
    void OnClickSelectItem(int32_t index);
    void OnClickPointShopCell();
    void OnClickGoToSnatch();
    void GoToSnatch(const json::object& reply);

    Ref<List> list;
    Ref<Label> txt_point;
    Ref<Button> btn_point, btnBuy;
    std::vector<Ptr<Base_point_shop>> goods_;
    Ptr<Base_point_shop> VoSelect_;
    ClickGuard guard_ { 2 };
};

/// The page of the shop, which the market opens for its last tab.
class PointShopPage : public UIViewController<> {
private:
    void OnBeforeShow() override;

    Ref<PointShopController> shop;
};
