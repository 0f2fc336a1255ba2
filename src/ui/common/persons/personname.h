#pragma once

#include "platform/component.h"
#include "platform/ui/widgets.h"

/// What is written over the head of a figure in town: `<PersonName text="Marisol" color="gold"/>` on its object.
class PersonName : public Component {
public:
    Caption text;
    std::string color = "white";
    std::string title; // a line over the name
    std::string mark; // a picture over it
    bool isOnItsWay = false; // shows a mark for walking automatically
    bool isHidden = false;
};
