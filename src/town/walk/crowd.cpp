#include "town/walk/crowd.h"

#include "core/theworld.h"
#include "platform/stage/body.h"
#include "platform/vectors.h"
#include "platform/walk/agent.h"
#include "platform/world.h"
#include "town/scene/localrolecreater.h"

DESCRIBE(Quorl2::Walk::NPCCreater, count, CreateAdd, Delete)
DESCRIBE(Quorl2::Walk::Stroller, speed, rest)

using glm::vec3;

namespace Quorl2::Walk {

namespace {

constexpr const char* looks[] { "archer hair=buns/#7a4a2c hat=none cloth=#c9803c skin=#e0a880 weapon=none",
    "mage hair=long/#4a3a6c cloth=#2c6474 weapon=none", "swordsman hair=tail/#2c2a3c cloth=#a83a46 cape=#34406c weapon=none",
    "mage hair=buns/#f2b0c0 hat=none cloth=#d86a8c weapon=none", "archer hair=short/#d9d9e4 hat=none cloth=#5a6a7c weapon=none", "soldier",
    "swordsman hair=short/#d8a050 cloth=#3f7a5c weapon=none", "mage hair=tail/#c9803c hat=none cloth=#8a6ac0 weapon=none" };
constexpr const char* pauses[] { "idle", "folded", "gaze", "akimbo", "idle", "onguard", "tired", "gaze" }; // how each of them waits
constexpr const char* mounts[] { "horse saddle=#3d5fa8", "stag saddle=#3f7a5c" };
const bool isFresh = OnFreshStart(&NPCCreater::Show);
constexpr float reach = 13; // how far from the town's middle the passers-by walk, in metres

/// Returns a random walkable place. A point outside the walkable ground is replaced by another random one: the nearest corner would be the
/// same for many of them, so that people would overlap there.
vec3 SomePlace(const World& world, Random& chance)
{
    const walk::Mesh& mesh = const_cast<World&>(world).Get<walk::Mesh>();
    vec3 place(0);
    for (int32_t tries = 0; tries < 16; ++tries) {
        const vec3 wanted { (chance.Share() * 2 - 1) * reach, 0, (chance.Share() * 2 - 1) * reach };
        const auto ground = mesh.Nearest(wanted, /*reach=*/3);
        if (!ground)
            continue;
        place = { ground->x, 0, ground->z };
        if (glm::distance(place, wanted) < 0.1f)
            break;
    }
    return place;
}

/// Returns whether a way leads between the player's character and the camera, which is in the south. Whoever passes there hides the
/// character, riders most of all.
bool PassesBefore(const vec3& character, const vec3& from, const vec3& to)
{
    constexpr float wide = 1.6f, near = 0.4f; // in metres, to both sides of the character and in front of it
    const vec3 begin = from - character, end = to - character;
    if (std::max(begin.x, end.x) < -wide || std::min(begin.x, end.x) > wide)
        return false;
    const float share = std::abs(end.x - begin.x) < 0.01f ? 1 : glm::clamp(begin.x / (begin.x - end.x), 0.f, 1.f);
    return glm::mix(begin.z, end.z, share) > near;
}

}

bool NPCCreater::isHide = false;

void NPCCreater::OnFrame()
{
    if (count > 0) // Only one passer-by is created in each frame, so that no frame takes long.
        Create();
    for (size_t i = 0; i < transform->ChildCount(); ++i) {
        if (const Ref<GameObject> passer = transform->Child(i); passer->Active() == isHide)
            passer->Active(!isHide);
    }
}

/// Creates one passer-by. The looks depend on how many are still to be created.
void NPCCreater::Create()
{
    --count;
    const Ref<GameObject> made = world.Create("Passer-by", object);
    Random chance(made->Id());
    const Ref<stage::Body> body = made->Add<stage::Body>();
    body->look = stage::FigureText::Read(looks[size_t(count) % std::size(looks)]);
    body->clip = pauses[size_t(count) % std::size(pauses)];
    if (count % 4 == 1) // every fourth passer-by rides
        body->mount = stage::FigureText::Read(mounts[size_t(count / 4) % std::size(mounts)]);
    made->transform->position = SomePlace(world, chance);
    made->Add<Stroller>()->speed = body->mount.text.empty() ? 1.2f + chance.Share() * 0.5f : 2.4f;
}

void NPCCreater::Delete()
{
    if (transform->ChildCount() > 0)
        transform->Child(world.random.Below(transform->ChildCount()))->Destroy();
}

void Stroller::OnStart()
{
    looks_.Seed(Id());
    agent_ = object->Add<walk::Agent>();
    pause_ = object->Find<stage::Body>()->clip;
    waits_ = looks_.Share() * rest;
}

/// Begins a walk to a random place, behind the player's character if possible, and chooses how long the next pause lasts.
void Stroller::SetOut()
{
    auto& agent = static_cast<walk::Agent&>(*agent_);
    agent.stopDistance = 0.3f;
    const Ref<Transform> role = LocalRoleCreater::role;
    vec3 place = SomePlace(world, looks_);
    for (int32_t tries = 0; role && tries < 8 && PassesBefore(role->WorldPosition(), transform->WorldPosition(), place); ++tries)
        place = SomePlace(world, looks_);
    agent.Go(place);
    waits_ = rest * (0.5f + looks_.Share());
}

/// Walks on to the chosen place. Stands still during a pause, and while the player's character is in the way.
void Stroller::OnStep()
{
    const float seconds = world.clock.StepLength();
    const auto& agent = static_cast<walk::Agent&>(*agent_);
    const Ref<stage::Body> body = object->Find<stage::Body>();
    const vec3 here = transform->WorldPosition(), way = agent.Arrived() ? vec3(0) : vectors::Flat(agent.Next() - here);
    const Ref<Transform> role = LocalRoleCreater::role;
    const vec3 between = role ? role->WorldPosition() - here : vec3(99);
    const bool isBlocked = glm::length(between) < 1.4f && glm::dot(between, way) > 0; // the player stands in the way
    if (glm::length(way) < 0.01f || isBlocked) {
        body->clip = pause_;
        body->speed = 1;
        waits_ -= seconds;
        if (waits_ <= 0)
            SetOut();
        return;
    }
    body->BeginStep();
    const bool rides = !body->mount.text.empty();
    body->clip = rides ? "run" : "walk";
    body->speed = rides ? 0.45f : 1; // the mount canters as slowly as it moves
    transform->rotation = vectors::Turned(vectors::Towards(vectors::Yaw(transform->rotation), vectors::Yaw(way), 240 * seconds));
    transform->WorldPosition(here + glm::normalize(way) * speed * seconds);
}

}
