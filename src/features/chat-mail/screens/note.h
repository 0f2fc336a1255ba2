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

/// Beside the notices and the world's newest line: the strip of news from the world comes and goes together with them.
class NoteUIController : public Component {
private:
    void OnEnable() override;
    void OnDisable() override;
};
