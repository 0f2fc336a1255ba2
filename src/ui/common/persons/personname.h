#pragma once

#include "platform/component.h"
#include "platform/ui/widgets.h"

/// What is written over the head of a figure in town: `<PersonName text="Marisol" color="gold"/>` on its object.
class PersonName : public Component {
public:
    /// Shows words beside the name for as long as it takes to read them.
    void Say(const std::string& line);
    void Hush() { words.clear(); }

    Caption text;
    std::string color = "white";
    std::string title; // a line over the name
    std::string mark; // a picture over it
    std::string words;
    bool isOnItsWay = false; // it walks by itself
    bool isHidden = false;
};
