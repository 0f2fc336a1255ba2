#pragma once

#include "data/ports/port.h"
#include "platform/routine.h"

struct User_title;

/// A title that the player is told of.
struct TitleReceiveVo {
    int32_t id = 0;
    std::string name;
};

/// Tells of newly earned titles: in a line at once, or in a window when the player has the town before them and nothing else.
class Port_TitleRecevie : public Port {
public:
    void Add(const User_title& title);

private:
    static Routine Tell(Ref<Port_TitleRecevie> port);
    void TellNext();

    std::vector<TitleReceiveVo> waiting_;
    RoutineHandle telling_;
};
