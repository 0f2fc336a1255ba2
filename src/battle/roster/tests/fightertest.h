#pragma once

#include "battle/actors/tests/floortest.h"
#include "battle/fighter/player.h"
#include "data/fights/fightrolevo.h"

/// The fixture of tests that place fighters from the game's content on an empty floor.
class FighterTest : public FloorTest {
protected:
    /// Creates a fighter. Without `data`, it has the default attributes of its kind.
    Ref<M::Battle::Character> Make(const std::string& kind, const Ptr<FightRoleVo>& data, M::BaseClass::StageObjectTag side,
        const glm::vec3& at, float turn, bool isBuilding = false)
    {
        const auto made = world.Create(kind);
        made->transform->position = at;
        made->transform->rotation = glm::angleAxis(glm::radians(turn), glm::vec3(0, 1, 0));
        const auto fighter = made->Add<M::Battle::Enemy>();
        fighter->fighter = kind;
        fighter->isBuilding = isBuilding;
        fighter->m_stageObjectTag = side;
        fighter->SetLocalIsActivated(true);
        fighter->Initialize();
        fighter->InitCharacterProperty(data);
        return fighter;
    }
};
