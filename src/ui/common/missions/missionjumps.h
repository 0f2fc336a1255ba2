#pragma once

#include "platform/ref.h"

#include <string>

struct Base_npc;
struct NpcMissionVO;
struct User_mission;
struct User_mission_drama;
struct Vo_CopySelect;

/// Leads the player to the place where a mission is given, done or handed in. Used by the mission screen, the main screen, talks in town
/// and guides.
class MissionJumps {
public:
    /// Leads the player to the next part of a mission; null stands for the first one of the story. `isTalkEnd` is true when a talk has just
    /// ended, and another one with the same NPC can follow directly.
    static void ToMainMission(Ptr<User_mission> mission, bool isTalkEnd);
    /// Leads the player to the next part of a side story: to the NPC who offers it, to its stage, or to the NPC to whom it is reported.
    static void ToDramaMission(const Ptr<User_mission_drama>& mission);
    /// Opens the screen or place where an unfinished mission can be done.
    static void JumpTo_MainMission(const Ptr<User_mission>& mission);
    /// Opens the screen or place where an unfinished side story can be done.
    static void JumpTo_DramaMission(const Ptr<User_mission_drama>& mission);
    /// Opens a destination by its key in the tables, such as "Copy" with {"cid":101}, or a screen by its name.
    static void jumpToStr(const std::string& jump, const std::string& property);
    /// Returns the name of the screen that a destination's key opens, or an empty text if the key has another effect.
    static std::string ViewOf(const std::string& jump);

    /// Starts the talk about the main story with this NPC. Returns false if the story doesn't lead to the NPC now.
    static bool TalkAboutStory(const Base_npc& npc);
    /// Opens the window for a talk about a mission.
    static void openMissionTip(const Ptr<NpcMissionVO>& talk);
    /// Claims the award of a mission of the story, a side mission or an achievement.
    static void toGetPrize(const Ptr<User_mission>& mission);
    /// Claims the award of a side story. `index` is the group of awards that the player has chosen.
    static void toGetDramaPrize(const Ptr<User_mission_drama>& mission, int32_t index);
    /// Returns the furthest stage of the story that the player's level opens, or with `isComplete` the furthest that the player has passed.
    /// For the `jump` "CopyElite", returns an elite stage instead. Null if there is none.
    static Ptr<Vo_CopySelect> getCopyLastVO(const std::string& jump, bool isComplete);
    /// Closes all screens that cover the town.
    static void closeOtherPanel();
    /// Notifies the server that an egg has hatched, if the current mission of the story waits for that.
    static void RideEggMissionComp();
    /// Returns the current mission of the story if it has this type of condition, otherwise null.
    static Ptr<User_mission> MainMissionBuyType(int32_t cid);
};
