#pragma once

#include "platform/ui/widgets.h"

/// The tabs of a screen, each with its own page: `<TabController id="tabs" pages="pageHeroes,pageBonds" titles="1021,1022"
/// clickCB="OnTab"> <Button look="tab" .../> ... </TabController>`. Locked tabs can't be selected.
class TabController : public Tabs {
public:
    /// Selects a tab, and calls the handler even if it is selected already. Locked tabs are ignored.
    void OnSwitchTab(int32_t index);
    /// Does all that a click on the tab does.
    void Press(int32_t index);
    /// Hides a tab, and selects another one.
    void hide(int32_t index);
    void show(int32_t index);
    /// Returns the tab that was requested last, even if it is locked.
    int32_t curIndex() const { return curIndex_; }

    std::vector<std::string> pages; // the ids of the elements that the tabs show; they must be on the same screen
    std::vector<int32_t> titles; // the numbers of the tabs' texts for the title bar
    Signal<int32_t> clickCB;

protected:
    void OnClickInside(Widget& clicked) override;

private:
    void OnStart() override;
    std::vector<Widget*> Buttons() const;
    void ShowPage(int32_t index);

    int32_t curIndex_ = 0;
    bool hasBegun_ = false;
};
