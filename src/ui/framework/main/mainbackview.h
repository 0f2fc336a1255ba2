#pragma once

#include "platform/ui/widgets.h"

/// Lets a panel that is no screen of its own take part in the title bar: it shows the panel's title, and "back" closes
/// it. `<Column id="pageDetail"><MainBackView title="1044|Details" evt="OnCloseDetail"/></Column>`
class MainBackView : public Component {
public:
    void keyDownCheck();
    void keyDownHelp();

    Caption title;
    Signal<> evt, evtHelp; // `evt` replaces being destroyed
    bool isBackSave = true;

private:
    void OnEnable() override;
    void OnDisable() override;

    bool isClickTopBack = false;
};
