#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;

/// What is in a box, with a line about it: `TipAwardBox::Show("gold:500,i_1001:2", "Finish 100 tasks")`.
class TipAwardBox : public ClosesOnBack {
public:
    /// One that shows takes the new contents.
    static void Show(const std::string& award, const std::string& info);
    /// Closes the one that shows.
    static void Close();

private:
    void setData(const std::string& award, const std::string& info);
    void OnClose();
    void OnBackKey() override { OnClose(); }

    Ref<Label> txtInfo;
    Ref<CellItemList> cellAwardList;
    Ref<Column> window;
};

/// What an enemy or a stage gives. The things in it can't be looked at more closely.
class TipMonsterAward : public UIViewController<std::string> {
public:
    static void Show(const std::string& awards);

private:
    void UpdateUI() override;
    void OnClose();

    Ref<CellItemList> cellAwardList;
};

/// What a lucky draw has brought, the best first. Opened with an award text.
class TipEggGameAwardsController : public UIViewController<std::string> {
private:
    void OnBeforeShow() override;
    void UpdateUI() override;
    void OnClose();

    Ref<CellItemList> listCells;
};
