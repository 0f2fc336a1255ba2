#pragma once

#include "data/records/fwd.h"
#include "data/tables/fwd.h"
#include "features/red-dots/model/rednode.h"
#include "platform/data.h"

/// The nodes of the red-dot tree.
namespace RedMessage {

/// Adds everything to a new root that the player's state calls for at a login.
void InitNode(Node_Red& root);

// Parts for each thing of a kind. They are added to the node of the kind.
void AddHeroNode(Node_Red& heroes, const Base_pet& hero);
void SetEquipNode(Node_Red& pieces, int32_t id);
void SetEquipBookNew(Node_Red& entries, int32_t eid);
void SetNewPetStarNode(Node_Red& root, const User_pet_star_item& part);
void SetNewMail(Node_Red& mails, int32_t id);
void InitGuildNode(Node_Red& guild);
void AddPlanNode(Node_Red& plans, int32_t id);

}
