#include "features/activities/screens/chests/gulfchest.h"

#include "data/activities/gamerecords.h"
#include "features/activities/screens/chests/chestcontroller.h"
#include "platform/walk/mesh.h"
#include "platform/world.h"

#include <glm/gtc/constants.hpp>

DESCRIBE(ChestLight)
DESCRIBE(GulfTreasureChest, openPos, openPosLeft, chests, fighting, Hide)

using glm::vec3;

namespace {

enum Status : int32_t { Free, Taken, Opened }; // Free: closed, and reserved by nobody
constexpr std::array<vec3, 4> colors { vec3(1, .75f, .35f), vec3(.4f, .8f, 1), vec3(.75f, .5f, 1), vec3(1, .45f, .3f) };

}

/// Draws the light of the chest: a burst when it is opened, else a slow pulse, or a fast red one while a player fights for it.
void ChestLight::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    const vec3 at = transform->WorldPosition() + vec3(0, .5f, 0);
    if (openedAt >= 0) {
        const float age = float(world.clock.Now() - openedAt);
        sparks.Burst(at, 1.6f, color, 26, age, 5);
        sparks.Star(at + vec3(0, .4f, 0), 2.4f * std::max(0.f, 1 - age), color, 8, age * 2);
        sparks.Ring(transform->WorldPosition() + vec3(0, .03f, 0), .4f + 2 * age, .12f, color * std::max(0.f, 1 - age));
        return;
    }
    const float beat = .5f + .5f * std::sin(time * (isTaken ? 9.f : 2.f));
    sparks.Glow(at, isTaken ? 1.1f : .8f, color * (.05f + .1f * beat));
    sparks.Ring(transform->WorldPosition() + vec3(0, .03f, 0), .85f, .05f, (isTaken ? vec3(1, .3f, .2f) : color) * (.3f + .25f * beat));
    for (int32_t i = 0; i < 5; ++i) {
        const float n = float(i), rise = std::fmod(time * .35f + n * .2f, 1.f), way = n * glm::two_pi<float>() / 5 + time * .5f;
        sparks.Glow(at + vec3(std::sin(way) * .55f, rise * .9f - .3f, std::cos(way) * .55f), .09f, color * (1 - rise));
    }
}

// The server sends only the position on the map; the height comes from the ground.
void GulfTreasureChest::UserChestCommon(Ptr<User_chest_common> record)
{
    const bool wasThere = userChestCommon && object->Active() && userChestCommon == record;
    userChestCommon = std::move(record);
    if (wasThere && userChestCommon->status == Opened) {
        fighting->openedAt = world.clock.Now();
        return Later(0.9, "Hide"); // after the burst of light
    }
    CancelLater("Hide");
    const auto ground = world.Get<walk::Mesh>().Nearest(userChestCommon->zone, /*reach=*/2);
    transform->WorldPosition(ground ? *ground : userChestCommon->zone);
    transform->rotation = glm::angleAxis(.6f * std::sin(float(userChestCommon->id) * 1.7f), vec3(0, 1, 0));
    Redraw();
}

/// Shows the model for the kind of chest, and its light. A chest that was opened is invisible.
void GulfTreasureChest::Redraw()
{
    const size_t kind = size_t(std::clamp(userChestCommon->cid - 1, 0, int32_t(chests.size()) - 1));
    for (size_t i = 0; i < chests.size(); ++i)
        chests[i]->Active(i == kind);
    fighting->color = colors.at(kind);
    fighting->isTaken = userChestCommon->status == Taken;
    fighting->openedAt = -1;
    object->Active(userChestCommon->status != Opened);
}

vec3 GulfTreasureChest::StandPoint(const vec3& from) const
{
    const vec3 right = openPos->transform->WorldPosition(), left = openPosLeft->transform->WorldPosition();
    return glm::distance(from, right) <= glm::distance(from, left) ? right : left;
}

void GulfTreasureChest::Arrived()
{
    if (const auto hunt = GulfTreasureChestContorller::instance())
        hunt->ArriveChest(*this);
}

void GulfTreasureChest::Left()
{
    if (const auto hunt = GulfTreasureChestContorller::instance())
        hunt->CancelOpenChest();
}
