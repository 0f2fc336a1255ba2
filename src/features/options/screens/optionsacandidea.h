#pragma once

#include "platform/ui/widgets.h"

/// The page with gift codes, feedback to the developers, and links to the game's community.
class OptionsAcAndIdea : public Component {
public:
    enum class Panel { Code, Idea, Community };
    void SetPanel(Panel panel);

    /// Emitted when the player presses the back button.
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
    Ref<Tabs> Ideatab; // the subject of the feedback
    Ref<Button> btnConfirm;
    Panel curSelectPanel = Panel::Code;
};
