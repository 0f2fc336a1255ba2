#pragma once

#include "data/base/record.h"

#include <map>

struct CopyMission_Vo;
struct Base_copy;
struct Base_copyActivity;
struct Base_copyactivity_campaign;
struct Base_copyactivity_outcast;

/// The player's progress in a stage of the main dungeon.
struct User_copy : Record<User_copy> {
    Ptr<Base_copy> baseData() const;

    int32_t id = 0, uid = 0, copyID = 0, chapter = 0, copyType = 0, starNum = 0;
    std::vector<std::string> starMissionStatus; // one entry for each star mission; "1" if it is done
    std::string share;
    int32_t isPass = 0, isFirst = 0, num = 0, resetNum = 0, score = 0;
};

/// The player's progress in a stage of an activity's dungeon.
struct User_copyActivity : Record<User_copyActivity> {
    void Update(const json::object& row);
    Ptr<Base_copyActivity> baseData() const;
    /// Returns the missions for which this stage gives stars.
    const std::vector<Ptr<CopyMission_Vo>>& listStartMission();

    int32_t id = 0, uid = 0, copyID = 0, chapter = 0, copyType = 0, starNum = 0;
    std::string starMission;
    std::vector<std::string> starMissionStatus;
    std::string share;
    int32_t isPass = 0, isFirst = 0, num = 0, resetNum = 0;

private:
    std::optional<std::vector<Ptr<CopyMission_Vo>>> listStarMission_;
};

struct User_copyActNum : Record<User_copyActNum> {
    int32_t id = 0, uid = 0, chapter = 0, num = 0;
};

/// Options for a fight that is about to begin, by name.
using BuffOptions = std::map<std::string, int32_t>;

struct User_copyactivity_campaign : Record<User_copyactivity_campaign> {
    Ptr<Base_copyactivity_campaign> baseData() const;

    int32_t id = 0, uid = 0, cid = 0, chapter = 0, starNum = 0;
    std::vector<std::string> starMissionStatus;
    bool isPass = false;
    int32_t num = 0;
    BuffOptions BuffDic;
};

struct User_copyactivity_outcast : Record<User_copyactivity_outcast> {
    Ptr<Base_copyactivity_outcast> baseData() const;

    int32_t id = 0, uid = 0, cid = 0, chapter = 0, pass = 0, stage = 0, starNum = 0;
    std::vector<std::string> starMissionStatus;
    bool isPass = false;
    int32_t num = 0, resetNum = 0;
    BuffOptions BuffDic;
};

/// The star boxes of a stage: `isopen` contains "1" for each opened box and "0" for the others.
struct User_copyactivity_outcast_box : Record<User_copyactivity_outcast_box> {
    int32_t id = 0, uid = 0, chapter = 0, stage = 0;
    std::string isopen;
};
struct User_star_box : Record<User_star_box> {
    int32_t id = 0, uid = 0, chapter = 0, copyType = 0;
    std::string openBox;
};

/// How many additional attempts the player has bought today in one mode. `type` is the name of the mode's screen.
struct User_copyactivity_num : Record<User_copyactivity_num> {
    int32_t id = 0, uid = 0;
    std::string type;
    int32_t buynum = 0;
};

struct User_Raids : Record<User_Raids> {
    int32_t id = 0, uid = 0, raidsNum = 0;
    int32_t recoveryET = 0; // seconds that were left when the record was loaded
    int32_t addRaidsNum = 0;
    int64_t todayLogin = 0;
};
