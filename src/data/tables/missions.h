#pragma once

#include "data/base/row.h"

/// One main or branch mission.
struct Base_mission {
    int32_t id = 0;
    std::string name;
    int32_t isMain = 0, type = 0, pre_mission = 0, open_mission = 0, lv = 0, c_id = 0, c_num = 0;
    std::string property;
    int32_t isturnnpc = 0;
    std::string jump, open;
    int32_t npc = 0;
    std::string talk, talkM, talkA;
    int32_t npcEnd = 0;
    std::string talkEnd, talkEndM, talkEndA, info;
    int32_t award_gold = 0, award_exp = 0;
    std::string award;
    int32_t isShow = 0;
    std::string plot1, plot2, plot3;

    /// What a mission asks for (`c_id`), if the client has to know it. Talk is only somebody to go to, and done on arrival.
    enum Kind : int32_t { ClearStage = 1, ReachLevel = 2, ReachRank = 6, SignIn = 8, Talk = 18, ChooseName = 19, HatchEgg = 33 };

    /// The parameters of the condition.
    const json::object& idictProperty() const;
    /// The count that the mission needs.
    int32_t C_Num() const;
    /// The number that stands for "#" in its text: a level, a rank or the count.
    int32_t getInfo() const;

private:
    Kept<json::object> data_;
};

/// One daily mission.
struct Base_mission_daily {
    int32_t id = 0, sort = 0;
    std::string name;
    int32_t c_id = 0, lv = 0, num = 0;
    std::string jump, award;
    int32_t isShow = 0;
    std::string info;
};

/// One drama mission of the story.
struct Base_mission_drama {
    int32_t id = 0;
    std::string name;
    int32_t type = 0, premis = 0, openmis = 0, minlv = 0, maxlv = 0;
    std::string claim;
    int32_t mtype = 0, num = 0;
    std::string property, jump;
    int32_t npc = 0;
    std::string talk, talkM, talkA;
    int32_t npcEnd = 0;
    std::string talkEnd, talkEndM, talkEndA, info, award, subaward;
    int32_t ratio = 0, isShow = 0;
};

/// One liveness box.
struct Base_mission_lively {
    int32_t id = 0, sort = 0, lively = 0;
    std::string award;
};

/// One step of an achievement.
struct Base_achieve {
    int32_t id = 0, lv = 0, type = 0;
    std::string name, prizes;
    int32_t goal = 0;
    std::string url_pic;

    /// The title with its goal.
    std::string nameRep() const;
};

/// One NPC of the town scenes.
struct Base_npc {
    int32_t id = 0;
    std::string name;
    int32_t scene = 0, nid = 0;
    std::string talkBtnName, talkInfo, viewName;
    int32_t openType = 0;
    std::string openNeed;
    int32_t isshow = 0;
    std::string sound;
};

/// One plot (story scene).
struct Base_plot {
    int32_t id = 0;
    std::string name;
};

/// One step of the offline newbie mode.
struct Base_newbie {
    int32_t id = 0, step = 0, stepForLogin = 0;
    std::string api, reJson;
    std::string parms; // of the request `api`, which the server carries out later, when the player is online
};

/// One navigation entry.
struct Base_getway {
    int32_t id = 0;
    std::string name;
    int32_t type = 0;
    std::string viewname, data;

    /// The parameter of the jump.
    const json::object& Data() const;
    /// Its "data", or nothing.
    std::string GetData() const;

private:
    Kept<json::object> data_;
};

/// What the strengthening guide recommends at one player level, area by area.
struct Base_guide_grade {
    int32_t lv = 0, strengthen = 0;
    std::string roleStarUpgrade, equipStrengthen, equipRefine, roleSkill, heroLevelUpgrade, heroRune, heroStarUpgrade;
    std::string heroSkill, heroGod, roleGem, heroGem, ride, maid;
};

/// One node of the guide's tree of areas and advice.
struct Base_guide_node {
    int32_t id = 0;
    std::string name;
    int32_t orderNum = 0, index = 0, type = 0, sort = 0, parent = 0;
    std::string info, icon;
    int32_t openid = 0;
    std::string param, wayTo;
    int32_t isShow = 0;
};

/// An entrance of the main screen to a feature.
struct Base_entrance {
    int32_t id = 0;
    std::string name, sys, icon, word;
    int32_t lvOpen = 0, isTip = 0, lvAppear = 0, typeAppear = 0, mainUI = 0, isLead = 0, leadSort = 0;
    std::string leadInfo;
    bool is_activity_sum = false;
};
