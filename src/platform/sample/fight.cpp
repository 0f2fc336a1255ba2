#include "platform/sample/fight.h"

#include "platform/behaviour/tree.h"
#include "platform/bodies/freebody.h"
#include "platform/world.h"

using glm::vec3;

DESCRIBE(Fighter, life, pace, reach, Hit, Shot)
DESCRIBE(Arena)
DESCRIBE(Arrow)
DESCRIBE(Blows)

namespace {

enum : bodies::Layer { Ground, Bodies, Weapons, Flesh };

float Between(const vec3& a, const vec3& b) { return glm::length(glm::vec2(a.x - b.x, a.z - b.z)); }

Ref<Fighter> Owner(const bodies::Collider& flesh)
{
    const Ref<GameObject> figure = flesh.transform->Parent(); // the objects of bones are children of the figure
    return figure ? figure->Find<Fighter>() : nullptr;
}

}

void Fighter::OnCreate()
{
    arena_ = world.Find<Arena>();
    arena_->fighters.push_back(*this);
    body = object->Find<stage::Body>();
    const bool isBeast = body->HasBone("saddle");
    const auto add = [](GameObject& to, bodies::Shape shape, vec3 centre, bodies::Layer layer, bodies::Matter matter) {
        const auto made = to.Add<bodies::Collider>();
        made->shape = shape;
        made->centre = centre;
        made->layer = layer;
        made->matter = matter;
        made->Moved();
        return made;
    };
    add(*object, bodies::Shape::Capsule(.3f, 1.4f), { 0, .7f, 0 }, Bodies, bodies::Matter::Solid);
    for (const char* bone : { isBeast ? "body" : "chest", isBeast ? "neck" : "hips", "head" })
        add(*body->Bone(bone), bodies::Shape::Sphere(.25f), vec3(0), Flesh, bodies::Matter::Volume);
    const auto hand = world.Create("weapon", body->Bone(isBeast ? "head" : "handR"), Born::Inactive);
    weapon_ = add(*hand, bodies::Shape::Box({ .8f, .8f, 1.3f }), { 0, 0, .4f }, Weapons, bodies::Matter::Volume);
    weapon_->entered.Add(*this, &Fighter::Touch);
    motor_ = object->Add<bodies::Motor>();
    motor_->guide = *this;
    agent_ = object->Add<walk::Agent>();
    agent_->timing = Timing::Step;
    facing_ = std::atan2(-transform->position.x, -transform->position.z);
}

bool Fighter::GoTo(const vec3& place) { return agent_->Go(place); }

void Fighter::Face(const vec3& place)
{
    const vec3 way = place - transform->position;
    facing_ = std::atan2(way.x, way.z);
}

void Fighter::OnStep()
{
    if (stepsOut_ > 0 && --stepsOut_ == 0)
        weapon_->object->Active(false);
    if (!Stands())
        return;
    motor_->Update(world.clock.StepLength());
    if (!IsStriking() && body->clip != "hit")
        body->clip = glm::length(motor_->velocity) > .5f ? "run" : "idle";
}

void Fighter::Steer(vec3& velocity, float seconds)
{
    if (!motor_->OnGround()) {
        velocity.y -= 9.81f * seconds;
        return;
    }
    const vec3 way = agent_->Next() - transform->position;
    const bool goes = !IsStriking() && agent_->HasPath() && Between(way, vec3(0)) > .1f;
    velocity = goes ? bodies::Motor::Along(glm::normalize(vec3(way.x, 0, way.z)) * pace, motor_->ground->normal) : vec3(0);
    if (goes)
        facing_ = std::atan2(way.x, way.z);
}

void Fighter::Turn(glm::quat& rotation, float seconds)
{
    rotation = glm::slerp(rotation, glm::angleAxis(facing_, vec3(0, 1, 0)), std::min(1.f, 12 * seconds));
}

void Fighter::Strike(const std::string& clip, int32_t damage)
{
    struck_.clear();
    damage_ = damage;
    blow_ = clip;
    body->Play(clip, .1f);
}

/// Activates the weapon's collider for a moment. One physics step is enough, because contacts are reported within the step in which they
/// begin.
void Fighter::Hit()
{
    weapon_->object->Active(true);
    stepsOut_ = 2;
}

void Fighter::Shot()
{
    const auto made = world.Create("arrow", arena_->object, Born::Inactive);
    made->transform->position = transform->position + transform->rotation * vec3(0, .9f, .6f);
    const auto arrow = made->Add<Arrow>();
    arrow->shooter = *this;
    arrow->damage = damage_;
    const auto tip = made->Add<bodies::Collider>();
    tip->shape = bodies::Shape::Sphere(.12f);
    tip->layer = Weapons;
    tip->matter = bodies::Matter::Volume;
    tip->entered.Add(*arrow, &Arrow::Touch);
    const auto flight = made->Add<bodies::FreeBody>();
    flight->velocity = transform->rotation * vec3(0, .4f, 16);
    flight->gravity = .2f;
    flight->struck.Add(*arrow, &Arrow::Strike);
    made->Active(true);
}

void Fighter::Touch(const Ref<bodies::Collider>& other)
{
    const Ref<Fighter> enemy = Owner(*other);
    if (!enemy || !IsEnemy(*enemy) || !enemy->Stands() || std::ranges::find(struck_, enemy) != struck_.end())
        return;
    struck_.push_back(enemy);
    enemy->Suffer(arena_->Roll(damage_), *this);
}

void Fighter::Suffer(int32_t damage, Fighter& from)
{
    life = std::max(0, life - damage);
    arena_->diary += fmt::format("{:.1f} {} {} {} {}\n", world.clock.StepNow(), from.object->name, damage, object->name, life);
    if (life == 0)
        Fall();
    else if (!IsStriking())
        body->Play("hit", .05f);
    arena_->hurt(*this, damage);
}

void Fighter::Fall()
{
    body->Play("fall", .1f);
    object->Find<task::BehaviourTree>()->Enabled(false);
    for (const auto& collider : object->FindAll<bodies::Collider>())
        collider->Enabled(false);
}

void Arena::OnCreate()
{
    bodies::TouchTable& table = world.Get<bodies::Space>().table;
    table.Touch(Bodies, { Ground, Bodies });
    table.Touch(Weapons, { Ground, Flesh });
}

/// Gives the world its walkable ground, which is computed once and shared by all worlds, because all have the same arena.
void Arena::OnStart()
{
    static Ptr<const walk::Ground> ground;
    if (!ground)
        ground = New<walk::Ground>(world.Get<bodies::Space>(), bodies::Layers { Ground }, walk::WalkerSize { .height = 1.4f });
    world.Get<walk::Mesh>().Use(ground);
}

Ref<Fighter> Arena::NearestEnemy(const Fighter& of) const
{
    Ref<Fighter> nearest;
    for (const Ref<Fighter>& each : fighters) {
        const auto distance = [&](const Fighter& to) { return Between(to.transform->position, of.transform->position); };
        if (each->Stands() && each->IsEnemy(of) && (!nearest || distance(*each) < distance(*nearest)))
            nearest = each;
    }
    return nearest;
}

std::string Arena::Winner() const
{
    std::string side;
    for (const Ref<Fighter>& each : fighters) {
        if (each->Stands() && !side.empty() && side != each->object->tag)
            return "";
        if (each->Stands())
            side = each->object->tag;
    }
    return side;
}

int32_t Arena::Roll(int32_t damage) { return damage * world.random.Between(80, 120) / 100; }

void Arrow::Touch(const Ref<bodies::Collider>& other)
{
    const Ref<Fighter> enemy = Owner(*other);
    if (!shooter || !enemy || !shooter->IsEnemy(*enemy) || !enemy->Stands())
        return;
    enemy->Suffer(shooter->arena_->Roll(damage), *shooter);
    object->Destroy(When::Now); // at once, because the arrow would also hit the next bone
}

void Arrow::Light(stage::Sparks& sparks, stage::Cast&, float)
{
    const vec3 way = glm::normalize(object->Find<bodies::FreeBody>()->velocity);
    sparks.Streak(transform->position - way * .9f, transform->position, .05f, { .8f, 1, .7f }, .6f);
    sparks.Glow(transform->position, .25f, { .5f, .8f, .4f });
}

void Blows::OnStart() { world.Find<Arena>()->hurt.Add(*this, &Blows::OnHurt); }

void Blows::OnHurt(const Ref<Fighter>& fighter, int32_t)
{
    std::erase_if(blows_, [&](const Blow& old) { return old.when < world.clock.Now() - 1; });
    blows_.push_back({ fighter->transform->position + vec3(0, .8f, 0), world.clock.Now() });
}

void Blows::Light(stage::Sparks& sparks, stage::Cast& cast, float time)
{
    for (const Blow& blow : blows_) {
        const float age = time - float(blow.when);
        if (age < .5f)
            sparks.Burst(blow.at, .9f, { 1, .75f, .35f }, 14, age * 2, int(blow.when * 100));
    }
    for (const Ref<Fighter>& each : world.Find<Arena>()->fighters) {
        const float at = each->body->player.Position();
        if (each->IsStriking() && at > .3f && at < .7f) // the part of the clip in which the weapon swings
            cast.Trail(sparks, each->body->AsActor(), .14f, { 1, .9f, .7f });
    }
}

// The tasks that behaviour trees can give to a fighter.
namespace task {

/// Chooses the nearest enemy who is still alive.
class Choose : public Task {
public:
    Status OnTick() override
    {
        const Ref<Fighter> self = Self()->Find<Fighter>();
        target = self->world.Find<Arena>()->NearestEnemy(*self);
        return *target ? Status::Success : Status::Failure;
    }

    Var<Ref<Fighter>> target;
};

/// Follows the target until it is near enough to strike.
class Chase : public Task {
public:
    void OnStart() override
    {
        self_ = Self()->Find<Fighter>();
        wanted_ = vec3(1e9f);
    }
    Status OnTick() override
    {
        const Ref<Fighter>& enemy = *target;
        if (!enemy || !enemy->Stands())
            return Status::Failure;
        const vec3 place = enemy->transform->position;
        if (Between(place, self_->transform->position) <= self_->reach)
            return Status::Success;
        if (Between(place, wanted_) > .5f && !self_->GoTo(wanted_ = place))
            return Status::Failure;
        return Status::Running;
    }
    void OnEnd() override { self_->Halt(); }

    Var<Ref<Fighter>> target;

private:
    Ref<Fighter> self_;
    vec3 wanted_ { 0 };
};

class Strike : public Task {
public:
    void OnStart() override
    {
        self_ = Self()->Find<Fighter>();
        self_->Face((*target)->transform->position);
        self_->Strike(clip, damage);
    }
    Status OnTick() override { return self_->IsStriking() ? Status::Running : Status::Success; }

    Var<Ref<Fighter>> target;
    std::string clip;
    int32_t damage = 10;

private:
    Ref<Fighter> self_;
};

}

DESCRIBE(task::Choose, target)
DESCRIBE(task::Chase, target)
DESCRIBE(task::Strike, target, clip, damage)
