#pragma once

#include "data/ports/port.h"

struct User_title;

/// A title that the player is told of.
struct TitleReceiveVo {
    int32_t id = 0;
    std::string name;
};

/// Tells of newly earned titles in the town, except while something else has the player's attention.
class Port_TitleRecevie : public Port {
public:
    void Add(const User_title& title);
    void Open();
    void Close() { isOpen_ = false; }
    bool IsOpen() const { return isOpen_; }
    /// Tells of the titles that wait: a window for each that can be worn, a line for each of the others.
    void NextStep();

private:
    void GoOn();

    std::vector<TitleReceiveVo> waiting_;
    bool isOpen_ = true;
};
