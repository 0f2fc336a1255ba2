#pragma once

#include "features/town/model/walkdata.h"

namespace Quorl2::Walk {

/// Where the other players believe the figure to be: it goes on as was last told. When the figure itself is elsewhere, they have to hear of
/// it.
class GhostRole {
public:
    void InitData(const Net::WalkData& told) { data.InitWithData(told); }
    void SetData(const Net::WalkData& told) { data.InitWithData(told); }
    void Update(float seconds) { data.Update(seconds); }
    const Net::WalkData& moveData() const { return data; }

private:
    Net::WalkData data;
};

}
