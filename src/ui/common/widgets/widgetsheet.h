#pragma once

#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class AttributeRows;
class CostRow;
class SliderBoxsController;

/// A page with every shared widget and sample data, to look at and to copy from:
/// `./play --screen WidgetSheet --shot widgets.png`.
class WidgetSheet : public UIViewController<> {
private:
    void OnBeforeShow() override;

    Ref<List> players, letters;
    Ref<CostRow> cost;
    Ref<AttributeRows> attributes;
    Ref<SliderBoxsController> boxes;
};
