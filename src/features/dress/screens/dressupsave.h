#pragma once

#include "features/dress/model/dressrules.h"
#include "platform/ui/widgets.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A look that the player wants to keep: costumes, and perhaps a mount.
struct DressPlan {
    DressRules::Look dresses;
    DressRules::Look worn; // what the main role wears now
    std::vector<Ptr<Base_ride>> rides;
};

/// Asks whether to buy what a look needs, and saves it. If nothing is to be bought, it saves at once.
class DressUpSaveController : public UIViewController<DressPlan> {
public:
    /// What follows when the dialog has ended, such as leaving the screen.
    static inline std::function<void()> CB;

    void OnBackKey() override { OnClickBtnClose(); }

private:
    void OnAfterShow() override;
    void OnRecordsChanged() override;
    void UpdateUI() override;
    void OnClickBtnBuyAndSave();
    void OnClickBtnNotBuy() { Save(false); }
    void OnClickBtnClose();
    void Save(bool isBuying);
    void ContinueClose();

    Ref<Widget> bgContainers, conBuy, conCantBuy;
    Ref<TableView> listBuy, listCantBuy;
    Ref<Label> txtTotalSpar, txtReminder;
    Ref<Button> btnConfirm, btnCancel;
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
