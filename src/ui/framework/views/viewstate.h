#pragma once

#include "platform/ui/widget.h"

enum class ViewState : int32_t { Show, Hide, ToggleIn, ToggleOut };

/// The pose of a view in one of its states, and signals for entering and leaving it. A template adds it to the view to change
/// the default: `<ViewStateSettings state="Hide" pos="0,80" alpha="0"/>`.
class ViewStateSettings : public Component {
public:
    ViewState state = ViewState::Show;
    glm::vec2 pos { 0 };
    glm::vec3 rot { 0 };
    glm::vec3 scale { 1 };
    float alpha = 1;
    std::string propertyname; // the trigger to set in the view's animator, if it has one
    std::string FirstSelected; // the element that gets the keyboard focus

    Signal<> callBeforeEnterState, callAfterEnterState, callBeforeLeaveState, callAfterLeaveState;
};
