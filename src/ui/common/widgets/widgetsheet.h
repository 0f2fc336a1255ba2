#pragma once

#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class AttributeRows;
class CostRow;
class ExpBar;
class RankList;
class SliderBoxsController;

/// A page with every shared widget and sample data, to look at and to copy from:
/// `./play --screen WidgetSheet --shot widgets.png`.
class WidgetSheet : public UIViewController<> {
private:
    void OnBeforeShow() override;

    Ref<RankList> players;
    Ref<List> letters;
    Ref<CostRow> cost;
    Ref<AttributeRows> attributes;
    Ref<SliderBoxsController> boxes;
    Ref<ExpBar> exp;
};
