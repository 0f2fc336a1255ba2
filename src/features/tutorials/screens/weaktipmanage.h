#pragma once

#include "features/tutorials/model/guidestep.h"
#include "platform/data.h"

class World;
struct User_mission;

/// Decides which guides and which of their steps make sense for the player now.
namespace WeakTipManage {

/// Returns the guide to a feature, or null.
const GuidePlan* GuideOf(int32_t function);
/// Returns whether the guide to a feature makes sense now: its mode is open, and the player hasn't done yet what it teaches.
bool CanStart(int32_t function);
/// Returns the steps of a feature's guide. Leaves out steps that don't apply: about places of a line-up that are taken, about heroes whom
/// the player doesn't have, and about mounting if the player has a mount already.
std::vector<GuideStep> StepsOf(int32_t function);
/// Returns whether a guide has to end before this step, because the player lacks what it needs, or would have to pay with pearls.
bool MustEndBefore(World& world, const GuideStep& step);
/// Returns whether the player has a hero who isn't in the line-up.
bool HasFreeHero();

/// Returns the current mission of the story, or null.
Ptr<User_mission> CurrentStory();
/// Returns whether guides to features that a mission unlocks may start now: while the current mission of the story is under way, and for
/// some missions also at the end.
bool StoryAllowsGuides();

/// Returns the feature whose guide starts when the player rises from one level to the other, or -1. `level` must be the present one.
int32_t getWeakID(int32_t oldLevel, int32_t level);
/// Returns the feature whose guide starts when a mission is accepted (`openType` 2) or its award is collected (3), or -1.
int32_t getWeakIDbuyMid(int32_t mission, int32_t openType);

}
