#pragma once

#include "platform/data.h"

/// A fight in the arena, as the server records it.
struct LadderFightRecordVo {
    enum class Change : uint8_t { Unknown, Up, Level, Down };

    /// Reads a fight from the server's record. Returns nothing if the text is invalid.
    static std::optional<LadderFightRecordVo> Read(const json::object& row);
    /// Returns how the player's rank has changed. A smaller number is a higher rank.
    Change RankChange() const;
    /// Returns how many days ago the fight was, by the server's calendar; 0 means today.
    static int32_t DaysAgo(int64_t time, int64_t dayZero);

    int64_t uid = 0, time = 0;
    bool isWon = false, isRaids = false; // `isRaids`: the victory was counted without a fight
    int32_t pid = 0, lv = 0, fight = 0, grow = 0, rank = 0, fightBeforeRank = -1, dressId = 0; // `fightBeforeRank` is -1 if it is unknown
    std::string name;

private:
    bool ParseContent(const std::string& text);
};
