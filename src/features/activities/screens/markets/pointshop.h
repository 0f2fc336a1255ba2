#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

struct Base_point_shop;
struct ShopCellContent;

/// The shop in which players spend points. They get points for buying shares of prizes (see SnatchPanel). The shop is shown in that panel
/// and in the screen "PointShop".
class PointShopController : public Column {
public:
    /// To be called before the shop is shown: lists the goods on sale, with none selected.
    void newOnBeforeShow();

    /// Whether the shop is part of the snatch panel. Then it has no button that leads there.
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

/// The shop as a screen of its own, which is the last tab of the market.
class PointShopPage : public UIViewController<> {
private:
    void OnBeforeShow() override;

    Ref<PointShopController> shop;
};
