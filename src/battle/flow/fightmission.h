#pragma once

#include "platform/ref.h"

#include <string>
#include <vector>

struct CopyMission_Vo;

namespace M::Battle {

/// A star mission of the present battle and its progress.
struct FightMissionVo {
    Ptr<CopyMission_Vo> missionVo;
    bool isPass = false;
    std::string extraInfo; // progress as text, such as "(15/90)"
};

/// The star missions of a stage, such as winning within a time or without being hit. Their state is updated on request, and finally at the
/// end of the battle. A battle without missions counts as fully passed.
class FightMission {
public:
    using Missions = std::vector<Ptr<CopyMission_Vo>>;

    static void InitData(const Missions& missions);
    static void Destroy() { listData.reset(); }
    /// Updates all missions as if the battle ended now.
    static void OnFightEnd(bool win);

    static bool HasPassAll();
    /// Returns the number of stars, from 0 to 3. A battle with fewer than three missions gives the missing stars for free.
    static int32_t GetResultNum();
    /// Returns "1" (passed) or "0" for each mission.
    static std::vector<std::string> GetResultNumStr();
    /// Returns the results as the server requires them: always three values, such as "1,0,1". If the battle has fewer missions, the missing
    /// ones count as passed.
    static std::string GetResult();
    /// Returns the progress of each mission as text.
    static std::vector<std::string> GetExtraInfo();

    /// The best combo in this battle. It is updated by the messages of fighters.
    static inline int32_t maxCombo = 0;
    static inline Ptr<std::vector<FightMissionVo>> listData; // null if the battle has no missions
};

}
