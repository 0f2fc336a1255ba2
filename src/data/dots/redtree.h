#pragma once

#include "data/base/fwdrecords.h"
#include "data/base/fwdrows.h"
#include "data/dots/rednode.h"
#include "platform/data.h"

/// Functions that create the nodes of the red-dot tree.
namespace RedMessage {

/// Adds all nodes that the player's state requires to a new root. Called at each login.
void InitNode(Node_Red& root);

// These functions add the nodes for a single thing. The first parameter is the node that contains all things of its type.
void AddHeroNode(Node_Red& heroes, const Base_pet& hero);
void SetEquipNode(Node_Red& pieces, int32_t id);
/// Adds the node for a piece of equipment that is new in the handbook. Only weapons have one. Weapons that differ only in quality share a
/// node.
void SetEquipBookNew(Node_Red& entries, int32_t eid);
/// `root` is the root of the whole tree.
void SetNewPetStarNode(Node_Red& root, const User_pet_star_item& part);
void SetNewMail(Node_Red& mails, int32_t id);
/// Adds the nodes of the guild. Called when the player is a member.
void InitGuildNode(Node_Red& guild);
void AddPlanNode(Node_Red& plans, int32_t id);

}
