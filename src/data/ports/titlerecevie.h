#pragma once

#include "data/ports/port.h"

struct User_title;

/// A title that the player is told of.
struct TitleReceiveVo {
    int32_t id = 0;
    std::string name;
};

/// Tells of newly earned titles, except while something else has the player's attention.
class Port_TitleRecevie : public Port {
public:
    void Add(const User_title& title);
    void Open() { isOpen_ = true; }
    void Close() { isOpen_ = false; }
    bool IsOpen() const { return isOpen_; }
    void NextStep() { }

    Signal<TitleReceiveVo> onReceive;

private:
    bool isOpen_ = true;
};
