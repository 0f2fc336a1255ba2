#pragma once

#include "platform/ref.h"

#include <string>
#include <vector>

struct CopyMission_Vo;

namespace M::Battle {

/// One star mission of the present battle, and how far it has come.
struct FightMissionVo {
    Ptr<CopyMission_Vo> missionVo;
    bool isPass = false;
    std::string extraInfo; // such as "(15/90)"
};

/// The star missions of a stage: winning, in time, unhurt and so on. They are judged whenever somebody asks, and for good at the
/// battle's end. A battle without such a list counts as fully passed.
class FightMission {
public:
    using Missions = std::vector<Ptr<CopyMission_Vo>>;

    static void InitData(const Missions& missions);
    static void Destroy() { listData.reset(); }
    /// Judges all of them, as if the battle ended so now.
    static void OnFightEnd(bool win);

    static bool HasPassAll();
    static int32_t GetResultNum();
    /// "1" or "0" for each mission.
    static std::vector<std::string> GetResultNumStr();
    /// Always three, as the server wants them: "1,0,1".
    static std::string GetResult();
    static std::vector<std::string> GetExtraInfo();

    /// The best combo of the battle, which the fighters' messages tell.
    static inline int32_t maxCombo = 0;
    static inline Ptr<std::vector<FightMissionVo>> listData; // null without missions
};

}
