#pragma once

#include "town/walk/walkdata.h"

namespace Quorl2::Walk {

/// The position at which other clients show the player's character: they extrapolate it from the last message. When it differs too much
/// from the real one, a new message is due.
class GhostRole {
public:
    void InitData(const Net::WalkData& record) { data.InitWithData(record); }
    void SetData(const Net::WalkData& record) { data.InitWithData(record); }
    void Update(float seconds) { data.Update(seconds); }
    const Net::WalkData& moveData() const { return data; }

private:
    Net::WalkData data;
};

}
