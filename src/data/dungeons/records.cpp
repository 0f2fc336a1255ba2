/*
 * Reads the player's dungeon progress from JSON rows and links it to the table rows of the stages.
 * Each RECORD block says how the values of a row become fields. In the four records with star
 * missions, a last step derives `starNum` from `starMissionStatus`, so the number isn't taken from
 * the row. baseData() looks the table row up again on each call, by `copyID` or `cid`, and keeps
 * nothing in the record.
 */
#include "data/dungeons/records.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/dungeons/rows.h"
#include "data/player/secondsleft.h"

namespace {

/// Counts the star missions that are done.
template <class Stage>
void CountStars(Stage& stage)
{
    // Only entries that are exactly "1" count: "1", "0", "1" gives 2 stars, and an empty list
    // gives 0.
    stage.starNum = static_cast<int32_t>(std::ranges::count(stage.starMissionStatus, "1"));
}

}

RECORD(User_copy)
{
    REQUIRED(ParsedInt, id, uid, copyID, chapter, copyType);
    REQUIRED(TextForm, share);
    REQUIRED(ParsedInt, isPass, isFirst, num, resetNum);
    KEYS(ParsedInt, score);
    REQUIRED(List, starMissionStatus);
    // This has to stay behind the line that reads `starMissionStatus`, since it counts what is in
    // that list.
    THEN(CountStars(self));
}

RECORD(User_copyActivity)
{
    REQUIRED(Int, id, uid, copyID, chapter, copyType);
    REQUIRED(Text, share);
    REQUIRED(Int, isPass, isFirst, num, resetNum);
    KEYS(Text, starMission);
    REQUIRED(List, starMissionStatus);
    THEN(CountStars(self));
}

RECORD(User_copyActNum) { REQUIRED(Int, id, uid, chapter, num); }

RECORD(User_copyactivity_campaign)
{
    REQUIRED(ParsedInt, id, uid, cid, chapter);
    REQUIRED_KEY("ispass", ParsedBool, isPass);
    REQUIRED(ParsedInt, num);
    REQUIRED(List, starMissionStatus);
    THEN(CountStars(self));
}

RECORD(User_copyactivity_outcast)
{
    REQUIRED(ParsedInt, id, uid, cid, chapter, stage, pass);
    REQUIRED_KEY("ispass", ParsedBool, isPass);
    REQUIRED(ParsedInt, num, resetNum);
    REQUIRED(List, starMissionStatus);
    THEN(CountStars(self));
}

RECORD(User_copyactivity_outcast_box)
{
    REQUIRED(ParsedInt, id, uid, chapter, stage);
    REQUIRED(TextForm, isopen);
}

RECORD(User_star_box)
{
    REQUIRED(ParsedInt, id, uid, chapter, copyType);
    REQUIRED(TextForm, openBox);
}

RECORD(User_copyactivity_num)
{
    KEYS(ParsedInt, id);
    KEYS(TextForm, type);
    KEYS(ParsedInt, uid, buynum);
}

RECORD(User_Raids)
{
    REQUIRED(Int, id);
    REQUIRED(ParsedInt, uid);
    REQUIRED(Int, raidsNum);
    REQUIRED(SecondsLeft, recoveryET);
    REQUIRED(ParsedInt, addRaidsNum);
    REQUIRED(ParsedLong, todayLogin);
}

Ptr<Base_copy> User_copy::baseData() const { return Rows<Base_copy>().Find(copyID); }
Ptr<Base_copyActivity> User_copyActivity::baseData() const { return Rows<Base_copyActivity>().Find(copyID); }
Ptr<Base_copyactivity_campaign> User_copyactivity_campaign::baseData() const { return Rows<Base_copyactivity_campaign>().Find(cid); }

Ptr<Base_copyactivity_outcast> User_copyactivity_outcast::baseData() const { return Rows<Base_copyactivity_outcast>().Find(cid); }

void User_copyActivity::Update(const json::object& row)
{
    Fill(row);
    // The parsed missions come from the old `starMission`, so they are dropped once the new text
    // is in place. References that listStartMission() returned before are invalid from here on.
    listStarMission_.reset();
}

const std::vector<Ptr<CopyMission_Vo>>& User_copyActivity::listStartMission()
{
    // Parses on the first call after loading or after Update(); later calls return the same list.
    if (!listStarMission_)
        listStarMission_ = CopyMission_Vo::ListOf(starMission);
    return *listStarMission_;
}
