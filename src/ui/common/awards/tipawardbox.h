#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;

/// A window with the contents of an award box, and a line about them: `TipAwardBox::Show("gold:500,i_1001:2", "Finish 100 tasks")`.
class TipAwardBox : public ClosesOnBack {
public:
    /// Opens the window. If it is open already, it shows the new contents.
    static void Show(const std::string& award, const std::string& info);
    /// Closes the window if it is open.
    static void Close();

private:
    void setData(const std::string& award, const std::string& info);
    void OnClose();
    void OnBackKey() override { OnClose(); }

    Ref<Label> txtInfo;
    Ref<CellItemList> cellAwardList;
    Ref<Column> window;
};

/// A window with the awards that an enemy or a stage gives. Clicking on one doesn't open its details.
class TipMonsterAward : public UIViewController<std::string> {
public:
    static void Show(const std::string& awards);

private:
    void UpdateUI() override;
    void OnClose();

    Ref<CellItemList> cellAwardList;
};

/// A window with the prizes of a lucky draw, the best first. It is opened with an award text.
class TipEggGameAwardsController : public UIViewController<std::string> {
private:
    void OnBeforeShow() override;
    void UpdateUI() override;
    void OnClose();

    Ref<CellItemList> listCells;
};
