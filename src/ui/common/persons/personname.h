#pragma once

#include "platform/component.h"
#include "platform/ui/widgets.h"

/// Shows a name over the head of a figure in town. It is added to the figure's object: `<PersonName text="Marisol" color="gold"/>`.
class PersonName : public Component {
public:
    Caption text;
    std::string color = "white";
    std::string title; // shown in a line above the name
    std::string mark; // the name of a picture above the name
    bool isOnItsWay = false; // shows a mark for walking automatically
    bool isHidden = false;
};
