#pragma once

#include "platform/ui/widgets.h"

/// The strip on which the texts of NotePort run from right to left. It fades out when there are none.
class Note : public Box {
public:
    float speed = 90; // in points per second

private:
    void OnCreate() override;
    void OnFrame() override;
    void RunShow(const std::string& text);
    void MainView(bool isShown);

    Ref<Label> txtMain;
    float width_ = 0; // the width of the running text; 0 if there is none
    bool isShown_ = false;
};

/// Shows the news strip as long as its object is enabled, together with the notices and the latest line of the world chat.
class NoteUIController : public Component {
private:
    void OnEnable() override;
    void OnDisable() override;
};
