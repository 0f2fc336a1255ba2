#pragma once

#include "data/base/port.h"
#include "platform/routine.h"

struct User_title;

/// A new title that the player is told about.
struct TitleReceiveVo {
    int32_t id = 0;
    std::string name;
};

/// Announces newly earned titles: in a line of text at once, or in a window as soon as the town is visible and no other window is open.
class Port_TitleRecevie : public Port {
public:
    /// Adds a new title to those that wait to be announced.
    void Add(const User_title& title);

private:
    static Routine Tell(Ref<Port_TitleRecevie> port);
    void TellNext();

    std::vector<TitleReceiveVo> waiting_;
    RoutineHandle telling_;
};
