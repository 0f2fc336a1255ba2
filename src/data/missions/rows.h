#pragma once

#include "data/base/row.h"

/// One main or branch mission. It comes after `pre_mission`; nothing reads `open_mission`.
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
    int32_t award_gold = 0, award_exp = 0; // not in use: `award` contains the gold and the experience, too
    std::string award;
    int32_t isShow = 0;
    std::string plot1, plot2, plot3;

    /// Values of `isMain`.
    enum Line : int32_t { Side, Story, Achievement };
    /// Values of `c_id`, the kind of task, as far as the client uses them. A mission of kind Talk is finished when the player reaches the
    /// character.
    enum Kind : int32_t { ClearStage = 1, ReachLevel = 2, ReachRank = 6, SignIn = 8, Talk = 18, ChooseName = 19, HatchEgg = 33 };

    /// Returns the parameters of the task.
    const json::object& idictProperty() const;
    /// Returns how often the task must be done.
    int32_t C_Num() const;
    /// Returns the number that replaces "#" in the mission's text: a level, a rank, or how often the task must be done.
    int32_t getInfo() const;

private:
    Kept<json::object> data_;
};

/// One daily mission. Its text (`info`) says in words how often it has to be done (`num`).
struct Base_mission_daily {
    int32_t id = 0, sort = 0;
    std::string name;
    int32_t c_id = 0, lv = 0, num = 0;
    std::string jump, award;
    int32_t isShow = 0;
    std::string info;
};

/// A side story in the town, which characters there tell, one after the other by their ids. `premis` and `openmis` aren't in use.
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

/// A box with an award for daily missions. It can be opened when the player has `lively` activity points.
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

    /// Returns the name with its goal filled in.
    std::string nameRep() const;
};

/// One character in the town with whom players can talk. `viewName` opens with its feature (base_openfunc), whatever `openNeed` says.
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

/// One step of the tutorial for new players, which needs no server.
struct Base_newbie {
    int32_t id = 0, step = 0, stepForLogin = 0;
    std::string api, reJson;
    std::string parms; // parameters of the request `api`, which is sent to the server later, when the player is online
};

/// One way to get something: a button that opens the screen where it can be found.
struct Base_getway {
    int32_t id = 0;
    std::string name;
    int32_t type = 0;
    std::string viewname, data;

    /// Returns the parameters for the screen.
    const json::object& Data() const;
    /// Returns the parameter "data", or an empty text.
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

/// An entrance of the main screen to a feature. The game doesn't use this table, but base_openfunc.
struct Base_entrance {
    int32_t id = 0;
    std::string name, sys, icon, word;
    int32_t lvOpen = 0, isTip = 0, lvAppear = 0, typeAppear = 0, mainUI = 0, isLead = 0, leadSort = 0;
    std::string leadInfo;
    bool is_activity_sum = false;
};
