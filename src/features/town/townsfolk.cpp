#include "townsfolk.h"

#include "data/tables/dbhandle.h"
#include "data/tables/missions.h"
#include "platform/world.h"
#include "townnames.h"

#include <cmath>

DESCRIBE(TownNpc, nid)
DESCRIBE(Stroller, pace, rest, SetOut, Stop)

void TownNpc::OnStart()
{
    const auto row = DBH().SelectFirstDB<Base_npc>("base_npc", "nid=?", {}, { nid });
    if (!row)
        return;
    const auto name = object->Add<TownName>();
    name->text = row->name;
    name->color = "sand";
}

void Stroller::OnStart() { SetOut(); }

void Stroller::SetOut()
{
    isWalking_ = true;
    object->Find<stage::Body>()->clip = "walk";
    Later(4 + std::fmod(float(Id()) * 1.7f, 6.f), "Stop");
}

void Stroller::Stop()
{
    isWalking_ = false;
    object->Find<stage::Body>()->clip = "idle";
    Later(rest, "SetOut");
}

void Stroller::OnFrame()
{
    if (!isWalking_)
        return;
    const glm::vec3 fountain(0, 0, -3.5f), out = transform->position - fountain;
    const float radius = std::max(1.f, glm::length(out)), by = pace / radius * world.clock.Delta();
    const float c = std::cos(by), s = std::sin(by);
    transform->position = fountain + glm::vec3(out.x * c - out.z * s, 0, out.x * s + out.z * c);
    const glm::vec3 way = glm::vec3(-out.z, 0, out.x) * (pace < 0 ? -1.f : 1.f);
    object->Find<stage::Body>()->turn = glm::degrees(std::atan2(way.x, way.z));
}
