#pragma once

#include "features/tutorials/model/guidestep.h"
#include "platform/data.h"

class World;
struct User_mission;

/// Says which guides make sense for the player at this moment, and which of their steps.
namespace WeakTipManage {

/// When a function's guide begins, as the table of functions says.
enum OpenType : int32_t { OnAccept = 2 };

/// Returns the guide to a function, which is named after it, or null.
const GuidePlan* GuideOf(int32_t function);
/// Returns whether there is something to do where a guide leads. A mode of the trials may be closed today.
bool CanStart(int32_t function);
/// Returns the steps of a function's guide, without those about places of a line-up that are taken, about heroes whom the player doesn't
/// have, and about mounting if the player rides already.
std::vector<GuideStep> StepsOf(int32_t function);
/// Returns whether a guide is over before this step, as the player lacks what it is about, or would pay with pearls for it.
bool MustEndBefore(World& world, const GuideStep& step);
/// Returns whether a hero is left who doesn't stand in the line-up.
bool HasFreeHero();

/// Returns the story's present mission, or null.
Ptr<User_mission> CurrentStory();
/// Functions that a mission opens are explained while the story's mission is under way, and some at its end, too.
bool StoryAllowsGuides();

/// Returns the function whose guide begins after a rise of the level, or -1.
int32_t getWeakID(int32_t oldLevel, int32_t level);
/// Returns the function whose guide belongs to a mission: 2 when it is accepted, 3 when its award is collected; or -1.
int32_t getWeakIDbuyMid(int32_t mission, int32_t openType);

}
