/*
 * Starts the fight singletons and a fight, then lays one solid floor, before the body of each test
 * runs.
 */
#pragma once

#include "battle/actors/tagmanager.h"
#include "battle/buffs/buffcontroller.h"
#include "battle/fighter/ostrel.h"
#include "platform/bodies/collider.h"
#include "testing/game.h"

/// The fixture of tests with fighters on an empty floor, without a stage.
class FloorTest : public GameTest {
protected:
    FloorTest()
    {
        M::Ostrel::CreateInstance();
        M::BaseClass::TagManager::CreateInstance();
        M::Buff::BuffManager::CreateInstance();
        M::Ostrel::StartFight();
        // The floor stays inactive until its collider has its matter, shape and layer.
        const auto floor = world.Create("floor", {}, Born::Inactive);
        // Half the box's height of 1, so its top is at 0.
        floor->transform->position = { 0, -0.5f, 0 };
        const auto ground = floor->Add<bodies::Collider>();
        ground->matter = bodies::Matter::FixedSolid;
        ground->shape = bodies::Shape::Box({ 60, 1, 60 });
        ground->layer = 1;
        floor->Active(true);
    }
};
