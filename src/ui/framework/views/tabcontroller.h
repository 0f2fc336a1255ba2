#pragma once

#include "platform/ui/widgets.h"

/// The tabs of a screen, each with a page of its own: `<TabController id="tabs" pages="pageHeroes,pageBonds" titles="1021,1022"
/// clickCB="OnTab"> <Button look="tab" .../> ... </TabController>`. A tab that is still locked can't be chosen.
class TabController : public Tabs {
public:
    /// Also chooses the one that is chosen already. Locked ones change nothing.
    void OnSwitchTab(int32_t index);
    void hide(int32_t index);
    void show(int32_t index);
    /// The one asked for last, even if it is locked.
    int32_t curIndex() const { return curIndex_; }

    std::vector<std::string> pages; // ids of elements on the same screen
    std::vector<int32_t> titles; // texts for the title bar
    Signal<int32_t> clickCB;

protected:
    void OnClickInside(Widget& clicked) override;

private:
    void OnStart() override;
    std::vector<Widget*> Buttons() const;
    void ShowPage(int32_t index);

    int32_t curIndex_ = 0;
};
