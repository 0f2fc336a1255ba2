#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class CommonCell;

/// Shows a cost: a picture for each thing, with "held/needed" below it, in red if the player has too few.
///
///     <CostRow id="cost"/>
///     cost->Show("gold:1000,i_1001:5");
class CostRow : public Row {
public:
    void Show(const std::string& costs);
    /// Whether the player has everything that is needed.
    bool IsCovered() const;

private:
    std::string costs_;
};

/// One thing of a cost. Its template is in ui/CostRow.xml.
class CostCell : public Cell {
public:
    /// Shows an award text like "i_1001:5". Without a number, it means one.
    void Show(const Any& cost) override;

private:
    void OnCreate() override;
    void ShowHeld();

    std::string cost_;
    Ref<CommonCell> cell;
    Ref<Label> txt_num;
};
