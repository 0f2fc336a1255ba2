#pragma once

#include "data/base/fwdrows.h"
#include "data/base/record.h"
#include "data/base/row.h"

/// The condition for one star of a stage, from a text such as "3:enemy_1001,20": the kind of mission and its values.
struct CopyMission_Vo {
    explicit CopyMission_Vo(std::string_view text);
    /// Reads the conditions for all stars, such as "1#3:enemy_1001,20".
    static std::vector<Ptr<CopyMission_Vo>> ListOf(std::string_view starMission);

    Ptr<Base_copy_mission> baseVo;
    std::vector<std::string> values;
    std::string info;
};

namespace tables {
/// Returns the row with the fights of a stage, or null.
Ptr<Base_fight> FightOf(int32_t id);
}

/// Base of the rows for stages in all modes. It computes values from the columns `starMission` and `fightID`.
///
/// `battleLv` is the enemies' level, and `battleDataSetting` multiplies their attributes. The recommended power, `fightAdvice`, doesn't
/// follow from these; "balance advice" measures whether it fits. It isn't only shown: except in side stories and trials, heroes of a weaker
/// team strike and defend less (FightRoleVo::SetSuppress). `passTime` ends the fight; star missions such as "4:120" have their own time.
template <class Row>
class StageRow {
public:
    const std::vector<Ptr<CopyMission_Vo>>& listStarMission() const
    {
        return missions_([this] { return CopyMission_Vo::ListOf(static_cast<const Row*>(this)->starMission); });
    }
    const Ptr<Base_fight>& fData() const
    {
        return fight_([this] { return tables::FightOf(static_cast<const Row*>(this)->fightID); });
    }

    /// The stamina that a fight of the main story or a side story costs, and each sweep. The server and all screens ask here.
    int32_t Stamina() const { return static_cast<const Row*>(this)->needAction; }
    /// The column `pass` numbers the stages of a chapter, beginning with 1.
    bool IsFirstOfChapter() const { return static_cast<const Row*>(this)->pass == 1; }

private:
    Kept<std::vector<Ptr<CopyMission_Vo>>> missions_;
    Kept<Ptr<Base_fight>> fight_;
};

/// One stage of the main dungeon.
struct Base_copy : StageRow<Base_copy> {
    int32_t id = 0;
    std::string name, chapterName, conditionInfo;
    int32_t type = 0, part = 0, pass = 0, nextPass = 0, isBoss = 0, cityID = 0, openLv = 0, fightAdvice = 0;
    int32_t fightID = 0;
    std::string starMission;
    int32_t needAction = 0;
    float expTeam = 0, expHero = 0;
    int32_t gold = 0;
    std::string goldextra;
    int32_t num = 0;
    std::string awardShow, scene, battleData;
    int32_t battleLv = 0;
    std::string enemyData, frontData, battleDataSetting, warnTip, newEnemysTip, BGM;
    int32_t passTime = 0, dropMode = 0;
    std::string info, eid, ename, fightEndTips, btnStatus, frenzy, story;

    /// Values of `type`.
    static constexpr int32_t TYPE_MAIN = 1, TYPE_ELITE = 2, TYPE_HARD = 3;
};

/// A kind of star mission, which is a condition for one of the stars of a stage.
struct Base_copy_mission {
    int32_t id = 0;
    std::string info;

    /// Fills the text with the values of a star mission such as "3:enemy_1001,20". Enemies, equipment and skills are shown with their
    /// names.
    std::string GetInfo(std::string_view extra) const;
};

/// One stage of an activity dungeon.
struct Base_copyActivity : StageRow<Base_copyActivity> {
    int32_t id = 0;
    std::string name, chapterName, conditionInfo;
    int32_t type = 0, part = 0, pass = 0, nextPass = 0, isBoss = 0, cityID = 0, openLv = 0, fightAdvice = 0;
    int32_t fightID = 0;
    std::string starMission;
    int32_t needAction = 0;
    float expTeam = 0, expHero = 0, gold = 0;
    int32_t num = 0;
    std::string awardShow, scene, info, param, story;

    /// Values of `type`.
    static constexpr int32_t TYPE_MAIN = 1, TYPE_ELITE = 2;
};

/// One hint shown after a lost fight.
struct Base_copy_failurehints {
    int32_t id = 0;
    std::string conn;
};

/// A box with prizes, which opens when the player has `star` stars in a chapter.
struct Base_area_starBox {
    int32_t id = 0, chapter = 0, copyType = 0, star = 0;
    std::string prizes;
};

/// One stage of the gem-digging dungeon. The game doesn't use this table: players dig by Base_experience_dig.
struct Base_copyActivity_dig {
    int32_t id = 0;
    std::string name, conditionInfo;
    int32_t openLv = 0, fightAdvice = 0, fightID = 0, fightBossID = 0, needAction = 0;
    float expTeam = 0, expHero = 0, gold = 0;
    std::string awardShow, award, award_Boss, award_Gem, award_Box, scene, info, param;
    int32_t costDig = 0, costRefresh = 0, costChange = 0;

    const Ptr<Base_fight>& fData() const;
    const Ptr<Base_fight>& fBossData() const;

private:
    Kept<Ptr<Base_fight>> fight_, boss_;
};

/// One floor of the tower. For its level, its time and the recommended power, see StageRow.
struct Base_copyActivityTower {
    int32_t id = 0;
    std::string name, conditionInfo;
    int32_t part = 0, layer = 0;
    bool isBoss = false;
    std::string bossName;
    int32_t fightAdvice = 0;
    std::string first_award, awardShow;
    int32_t box = 0;
    std::string award, intervalAward, battleData;
    int32_t passTime = 0, battleLv = 0;
    std::string enemyData, battleDataSetting;
    int32_t fightID = 0;
    std::string openRide;
    int32_t openLv = 0;
    std::string sweep, halfway, settlement, scene;
};

/// One stage of the campaign. A victory brings `goldNum` gold and two things of `awardShow`; in the first chapter, the enemies drop this
/// gold. `goldDrop` is how much one of type 1 drops, compared with one of type 0. `settlement` and `halfway` bring nothing.
struct Base_copyactivity_campaign : StageRow<Base_copyactivity_campaign> {
    int32_t id = 0;
    std::string name, conditionInfo;
    int32_t chapter = 0, pass = 0, type = 0, nextPass = 0, isBoss = 0, openLv = 0, fightAdvice = 0, fightID = 0;
    std::string starMission;
    int32_t passTime = 0, need = 0, action = 0, num = 0;
    std::string awardShow, settlement, halfway;
    int32_t goldNum = 0;
    float goldDrop = 0;
    std::string scene, battleData;
    int32_t battleLv = 0;
    std::string battleDataSetting, warnTip, newEnemysTip, BGM;
    int32_t dropMode = 0;
    std::string info, eid, story;
};

/// One challenge of the famous-hero mode. How often it can be fought stands in dungeons/fightsofaday.h, not in `num`.
struct Base_copyactivity_famous {
    int32_t id = 0, pid = 0;
    std::string type, cost;
    int32_t num = 0;
    std::string awardshow, settlement;
    bool isshow = false;
    std::string battleData;
};

/// How often a challenge mode can be played, and the prices of more attempts.
struct Base_copyactivity_num : Record<Base_copyactivity_num> {
    int32_t id = 0;
    std::string type;
    int32_t num = 0, buynum = 0;
    std::string cost, info;

    /// Return currency and amount for the next purchase after `num` of them. When the prices run out, the last one stays.
    std::string moneyType(int32_t num) const;
    int32_t moneyNum(int32_t num) const;
};

/// A pass of the side stories, which are divided into chapters, stages and passes.
struct Base_copyactivity_outcast : StageRow<Base_copyactivity_outcast> {
    int32_t id = 0;
    std::string name, chapterName, conditionInfo;
    int32_t chapter = 0, stage = 0, pid = 0, pass = 0, nextPass = 0, isBoss = 0, cityID = 0, openLv = 0;
    int32_t fightAdvice = 0, fightID = 0;
    std::string starMission;
    int32_t needAction = 0;
    float expTeam = 0, expHero = 0;
    int32_t gold = 0;
    std::string goldextra;
    int32_t num = 0;
    std::string awardShow, btnStatus, scene, battleData;
    int32_t battleLv = 0;
    std::string battleDataSetting, warnTip, newEnemysTip, BGM;
    int32_t passTime = 0, dropMode = 0;
    std::string eid, infostage, info, fightEndTips;

    /// Returns the tips that are shown after a lost fight.
    std::vector<std::string> FightEndTipList() const;

private:
    Kept<std::vector<std::string>> tips_;
};

/// A box with a prize, which opens when the player has `star` stars in a stage of the side stories.
struct Base_copyactivity_outcast_box {
    int32_t id = 0, chapter = 0, stage = 0, star = 0;
    std::string prize;
};
