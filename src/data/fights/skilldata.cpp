/*
 * Runs a skill's cooldown as an end time on the clock of physics steps, so nothing has to count
 * down. A pause saves the rest, and Resume derives a new end time from it.
 */
#include "data/fights/skilldata.h"

#include "core/theworld.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"

static double Now() { return TheWorld().clock.StepNow(); }

SkillData::SkillData(Ptr<User_skill> vo)
    : us(std::move(vo))
{
    const Ptr<Base_skill> row = bs();
    id = row->id;
    name = row->name;
    state = us->State();
    cdMax = static_cast<float>(us->CD());
    Reset(1);
}

Ptr<Base_skill> SkillData::bs() const { return us->BSkill(); }
float SkillData::cd() const { return isPause ? cdPause : static_cast<float>(std::max(0., timeRecovery - Now())); }
void SkillData::Reset(float maxR) { timeRecovery = Now() + cdMax * maxR; }
// With a full cooldown of 10 seconds, AddCd(-0.2, 1) moves the end one second earlier.
void SkillData::AddCd(float percent, float value) { timeRecovery += cdMax * percent + value; }

void SkillData::Pause()
{
    // The rest must be read before `isPause` is set, because cd() then returns `cdPause` itself.
    cdPause = cd();
    isPause = true;
}

void SkillData::Resume()
{
    isPause = false;
    timeRecovery = Now() + cdPause;
}
