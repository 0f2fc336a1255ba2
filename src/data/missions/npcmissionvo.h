#pragma once

#include "platform/ref.h"

#include <string>
#include <vector>

struct Base_npc;
struct User_mission;
struct User_mission_drama;
struct User_pet;

/// The dialogues between an NPC and the player about a mission: one before the mission, and one when it is done.
struct NpcMissionVO {
    struct Line {
        bool isNpc = true; // true if the NPC speaks, false for the player's side
        std::string text;
        std::string face; // the suffix of the speaker's portrait, such as "_2", or empty
        std::string name; // the name of the speaker on the player's side; the NPC's name is in `nameNpc`
        int32_t pid = 0; // the hero whose portrait is shown on the player's side
    };

    explicit NpcMissionVO(Ptr<User_mission> mission);
    explicit NpcMissionVO(Ptr<User_mission_drama> mission);
    /// Reads the mission's data and dialogues from the tables. Called again after the player was renamed, since the dialogues contain
    /// the name.
    void setMission();

    Ptr<User_mission> userMission; // Either `userMission` or `userMissionDrama` is null.
    Ptr<User_mission_drama> userMissionDrama;
    Ptr<Base_npc> baseNpc, baseNpcEnd; // the NPCs who give the mission and to whom it is handed in; null for none
    std::string nameNpc, info, award;
    std::vector<Line> talks, talksEnd;
    int32_t index = 0; // the index of the chosen group of awards
};

namespace MissionNpcTalk {

/// The state of a hero before a mission's award was claimed.
struct OldPetVO {
    explicit OldPetVO(const User_pet& hero);

    int32_t pid = 0, cardNum = 0, lv = 0;
};

}
