#pragma once

#include "net/request.h"
#include "platform/any.h"

struct User_copy;
struct User_copyactivity_outcast;

/// Tells whether a stage can be swept now (repeated without a fight), how often, and what new attempts cost. The object doesn't update
/// itself; create a new one after changes.
struct CopySweepBtnStatusVO {
    enum Status : int32_t { Ready = -1, Locked, FewStars, NoAction, NoTicket, NoTries, CanReset };

    explicit CopySweepBtnStatusVO(const Ptr<User_copy>& record);
    explicit CopySweepBtnStatusVO(const Ptr<User_copyactivity_outcast>& record);
    /// `isCopy`: whether the stage belongs to the main dungeon, otherwise to the side stories.
    CopySweepBtnStatusVO(int32_t cid, bool isCopy);
    /// Updates the status from the player's records.
    void SetData();
    /// Shows a notice why the stage can't be swept, and offers what the player lacks.
    void TipSys() const;

    using Shows = std::function<void(const std::vector<std::string>& awards)>;
    /// Sweeps the stage `times` times, or shows a notice why that isn't possible. `shows` gets an award text for each time. If `owner` no
    /// longer exists then, the awards are shown in notices.
    void Sweep(Component& owner, int32_t times, Shows shows) const;
    /// Buys new attempts at the stage for today. After the reply, shows the text with the number `text` and calls `then`.
    void Reset(Component& owner, std::function<void()> then = {}, int32_t text = 346) const;

    int32_t dataType = 0; // 0: main dungeon, 1: side stories
    int32_t cid = 0;
    int32_t fightNum = 0, fightNumMax = 0; // attempts left today, and attempts for each day; if the second is 0, there is no limit
    int32_t resetNum = 0, resetNumToday = 0; // resets bought today, and resets that can still be bought
    int32_t starNum = 0, needAction = 0;
    int32_t tickHasNum = 0, sweepMax = 0, resetCost = 0;
    Status status = Locked;
    Any data; // the player's record of the stage, or empty

private:
    template <class Record> void Fill(const Ptr<Record>& record);
};
