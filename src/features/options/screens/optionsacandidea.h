#pragma once

#include "platform/ui/widgets.h"

/// Gift codes, feedback to the makers, and the way to the game's community.
class OptionsAcAndIdea : public Component {
public:
    enum class Panel { Code, Idea, Community };
    void SetPanel(Panel panel);

    /// Emitted when "back" was pressed.
    Signal<> closed;

private:
    void ACPanelChangeCode();
    void OnClickConfirm();
    void SendCode();
    void SendIdea();
    void OnClickCloseUI() { closed(); }

    Ref<Column> activityCodePanel, ideaPanel, facebookPanel;
    Ref<Image> ImgError;
    Ref<Label> txtCodeWarning, txt_info_facebook;
    Ref<Input> txtInputCode, txtInputIdea;
    Ref<Tabs> Ideatab; // what the feedback is about
    Ref<Button> btnConfirm;
    Panel curSelectPanel = Panel::Code;
};
