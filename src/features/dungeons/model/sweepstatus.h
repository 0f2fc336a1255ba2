#pragma once

#include "net/request.h"
#include "platform/any.h"

struct User_copy;
struct User_copyactivity_outcast;

/// Whether a stage can be swept now, how often at once, and what new attempts cost today. Make it anew when something of
/// that has changed.
struct CopySweepBtnStatusVO {
    enum Status : int32_t { Ready = -1, Locked, FewStars, NoAction, NoTicket, NoTries, CanReset };

    explicit CopySweepBtnStatusVO(const Ptr<User_copy>& record);
    explicit CopySweepBtnStatusVO(const Ptr<User_copyactivity_outcast>& record);
    /// `isCopy`: of the main dungeon, else of the side stories.
    CopySweepBtnStatusVO(int32_t cid, bool isCopy);
    /// Updates the status from the player's records.
    void SetData();
    /// Tells the player why it can't be swept, and offers what is missing.
    void TipSys() const;

    using Shows = std::function<void(const std::vector<std::string>& awards)>;
    /// Sweeps the stage so many times, or tells why that can't be. `shows` is given an award text for each time. If the owner is gone by
    /// then, notices tell what was won.
    void Sweep(Component& owner, int32_t times, Shows shows) const;
    /// Buys the day's attempts anew, and says so by that text.
    void Reset(Component& owner, std::function<void()> then = {}, int32_t text = 346) const;

    int32_t dataType = 0; // 0 main dungeon, 1 side stories
    int32_t cid = 0;
    int32_t fightNum = 0, fightNumMax = 0; // attempts left, and a day; 0 a day: as many as one likes
    int32_t resetNum = 0, resetNumToday = 0; // bought, and still to buy
    int32_t starNum = 0, needAction = 0;
    int32_t tickHasNum = 0, sweepMax = 0, resetCost = 0;
    Status status = Locked;
    Any data; // the record, or none

private:
    template <class Record> void Fill(const Ptr<Record>& record);
};
