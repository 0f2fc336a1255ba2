#pragma once

#include "platform/ui/widgets.h"

/// Registers a panel that isn't a screen of its own with the title bar, which then shows the panel's title and closes it with
/// "back": `<Column id="pageDetail"><MainBackView title="50105|Bag" evt="OnCloseDetail"/></Column>`
class MainBackView : public Component {
public:
    /// Called when the player presses the title bar's button "back" or its button for help.
    void keyDownCheck();
    void keyDownHelp();

    Caption title;
    Signal<> evt, evtHelp; // a handler of `evt` replaces destroying the panel
    bool isBackSave = true;

private:
    void OnEnable() override;
    void OnDisable() override;
};
