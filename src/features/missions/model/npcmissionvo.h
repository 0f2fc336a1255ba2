#pragma once

#include "platform/ref.h"

#include <string>
#include <vector>

struct Base_npc;
struct User_mission;
struct User_mission_drama;
struct User_pet;

/// What somebody in town and the player say to each other about a mission: before it, and when it is done.
struct NpcMissionVO {
    struct Line {
        bool isNpc = true; // otherwise somebody on the player's side speaks
        std::string text;
        std::string face; // the suffix of the speaker's portrait, such as "_2", or empty
        std::string name; // of the player's side; the townsman's own is nameNpc
        int32_t pid = 0; // the hero whose portrait the player's side shows
    };

    explicit NpcMissionVO(Ptr<User_mission> mission);
    explicit NpcMissionVO(Ptr<User_mission_drama> mission);
    /// Reads the talk again, after the player was renamed.
    void setMission();

    Ptr<User_mission> userMission; // one of these is null
    Ptr<User_mission_drama> userMissionDrama;
    Ptr<Base_npc> baseNpc, baseNpcEnd; // who gives the mission, and who takes it back; null for nobody
    std::string nameNpc, info, award;
    std::vector<Line> talks, talksEnd;
    int32_t index = 0; // of the awards to choose from
};

namespace MissionNpcTalk {

/// A hero as it was before a mission's award.
struct OldPetVO {
    explicit OldPetVO(const User_pet& hero);

    int32_t pid = 0, cardNum = 0, lv = 0;
};

}
