#pragma once

#include "port.h"

struct User_title;

/// Hands newly earned titles to the queue that shows them.
class Port_TitleRecevie : public Port {
public:
    void Add(const User_title& title);
    void Open();
    void Close();
    void NextStep() { }
};
