#pragma once

#include "platform/ui/widgets.h"

/// The strip on which the texts of NotePort run from right to left. It fades away while there are none.
class Note : public Box {
public:
    float speed = 90; // points a second

private:
    void OnCreate() override;
    void OnFrame() override;
    void RunShow(const std::string& text);
    void MainView(bool isShown);

    Ref<Label> txtMain;
    float width_ = 0; // of the text that runs; 0 when none does
    bool isShown_ = false;
};

/// Shows the strip of news while its object is enabled, together with the notices and the newest line of the world.
class NoteUIController : public Component {
private:
    void OnEnable() override;
    void OnDisable() override;
};
