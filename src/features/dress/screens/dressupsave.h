#pragma once

#include "data/dress/rules.h"
#include "platform/ui/widgets.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The argument of the dialog: a look that the player wants to keep, with costumes and mounts.
struct WantedLook {
    DressRules::Look dresses;
    DressRules::Look worn; // the costumes that the main role wears now
    std::vector<Ptr<Base_ride>> rides;
};

/// A dialog that asks whether to buy the missing costumes of a look, and then saves it. If nothing has to be bought, the look is saved
/// without a question.
class DressUpSaveController : public UIViewController<WantedLook> {
public:
    /// Called when the dialog has closed, such as to leave the screen.
    static inline std::function<void()> CB;

    void OnBackKey() override { OnClickBtnClose(); }

private:
    void OnAfterShow() override;
    void OnRecordsChanged() override;
    void UpdateUI() override;
    void OnClickBtnBuyAndSave();
    void OnClickBtnNotBuy() { Save(/*isBuying=*/false); }
    void OnClickBtnClose();
    void Save(bool isBuying);
    void ContinueClose();

    Ref<Widget> bgContainers, conBuy, conCantBuy;
    Ref<TableView> listBuy, listCantBuy;
    Ref<Label> txtTotalSpar, txtReminder;
    Ref<Button> btnConfirm, btnCancel;
    /// The price of everything that is for sale, and whether the look can be saved without a question because nothing is missing.
    int64_t expectSpar_ = 0;
    bool saveDirectly_ = false;
};

/// A costume or a mount with its price.
class DressSaveCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<class CommonCell> cell;
    Ref<Label> txtSpar;
    Ref<Widget> price;
};
