#pragma once

#include "platform/ui/widget.h"

enum class ViewState : int32_t { Show, Hide, ToggleIn, ToggleOut };

/// How a view stands in one of its states, and who hears when it comes there or goes. A template writes it inside
/// the view where the usual pose won't do: `<ViewStateSettings state="Hide" pos="0,80" alpha="0"/>`.
class ViewStateSettings : public Component {
public:
    ViewState state = ViewState::Show;
    glm::vec2 pos { 0 };
    glm::vec3 rot { 0 };
    glm::vec3 scale { 1 };
    float alpha = 1;
    std::string propertyname; // what triggers it in the view's animator, if it has one
    std::string FirstSelected; // the element that gets the keys then

    Signal<> callBeforeEnterState, callAfterEnterState, callBeforeLeaveState, callAfterLeaveState;
};
