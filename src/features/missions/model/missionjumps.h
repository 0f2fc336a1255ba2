#pragma once

#include "platform/ref.h"

#include <string>

struct Base_npc;
struct NpcMissionVO;
struct User_mission;
struct User_mission_drama;
struct Vo_CopySelect;

/// Takes the player to where a mission is given, done or handed in. The mission screen, the main screen, talks in town and guides use
/// the same ways.
class MissionJumps {
public:
    /// Goes on with a mission of the story; null means the first one. `isTalkEnd` is true at the end of a talk, which then may go on
    /// without a walk.
    static void ToMainMission(Ptr<User_mission> mission, bool isTalkEnd);
    static void ToDramaMission(const Ptr<User_mission_drama>& mission);
    /// Opens the place where an unfinished mission is done.
    static void JumpTo_MainMission(const Ptr<User_mission>& mission);
    static void JumpTo_DramaMission(const Ptr<User_mission_drama>& mission);
    /// Opens a place by the key that tables give it, such as "Copy" with {"cid":101}, or a screen by its name.
    static void jumpToStr(const std::string& jump, const std::string& property);
    /// Returns the screen that such a key opens, or an empty text if it does something else.
    static std::string ViewOf(const std::string& jump);

    /// Begins what the story has to say between the player and somebody in town. Returns false if that is nothing now.
    static bool TalkAboutStory(const Base_npc& npc);
    /// Shows the talk about a mission.
    static void openMissionTip(const Ptr<NpcMissionVO>& talk);
    static void toGetPrize(const Ptr<User_mission>& mission);
    static void toGetDramaPrize(const Ptr<User_mission_drama>& mission, int32_t index);
    /// Returns the furthest stage of that difficulty, or null if there is none yet.
    static Ptr<Vo_CopySelect> getCopyLastVO(const std::string& jump, bool isComplete);
    /// Closes the screens that would hide the town.
    static void closeOtherPanel();
    /// Tells the server that an egg has hatched, if the story waits for that.
    static void RideEggMissionComp();
    /// Returns the first mission of the story if it has this kind of condition, otherwise null.
    static Ptr<User_mission> MainMissionBuyType(int32_t cid);
};
