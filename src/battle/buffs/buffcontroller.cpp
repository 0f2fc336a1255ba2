#include "battle/buffs/buffcontroller.h"

#include "battle/actors/battlestageobject.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"

DESCRIBE(M::Buff::BuffManager)

namespace M::Buff {

namespace {

double Now() { return TheWorld().clock.StepNow(); }

/// The functions that create buffs, by the ids of their classes.
std::map<int32_t, std::function<Ptr<BaseBuff>()>>& Makers()
{
    static std::map<int32_t, std::function<Ptr<BaseBuff>()>> makers;
    return makers;
}

}

bool RegisterBuff(int32_t classId, std::function<Ptr<BaseBuff>()> make)
{
    if (!Makers().emplace(classId, std::move(make)).second) {
        fmt::print(stderr, "two buffs have the number {}\n", classId);
        std::exit(1);
    }
    return true;
}

BuffController::BuffController(Object& owner)
    : owner(owner)
{
}

Ptr<BaseBuff> BuffController::CreateBuff(SourceType sourceType, const BuffData& data)
{
    Ptr<BaseBuff> buff = FindBuff([&data](const BaseBuff& held) { return held.id == data.id && held.duration > 0; });
    if (!buff) {
        int32_t kind = data.id;
        while (kind > 100000) // a buff that buff 10025 gives to others has the id 100251
            kind = (kind - 1) / 10;
        const auto maker = Makers().find(kind);
        buff = maker == Makers().end() ? New<BaseBuff>() : maker->second();
    }
    buff->id = data.id;
    buff->sourceType = sourceType;
    buff->valueDict = data.value;
    buff->type2 = data.type2.value_or(buff->type2);
    buff->sId = data.sId.value_or(buff->sId);
    if (data.trigger == 0)
        buff->removeOnEnterProbability = false;
    buff->probability = data.probability.value_or(buff->probability);
    if (data.duration)
        buff->duration = *data.duration < 0 ? 999999 : *data.duration; // a negative duration means forever
    buff->spacing = data.spacing.value_or(buff->spacing);
    buff->cd = data.cd.value_or(buff->cd);
    buff->lv = data.lv.value_or(buff->lv);
    std::string* const effects[] = { &buff->enterEffect, &buff->updateEffect, &buff->exitEffect, &buff->hitEffect, &buff->triggerEffect };
    for (size_t i = 0; i < data.effects.size(); ++i) {
        if (!data.effects[i].empty())
            *effects[i] = data.effects[i];
    }
    return buff;
}

Ptr<BaseBuff> BuffController::CreateBuff(SourceType sourceType, const User_skill_buff& skillBuff)
{
    BuffData data {
        .id = skillBuff.Type(),
        .value = New<Parameters>(skillBuff.Values()),
        .sId = skillBuff.bid,
        .trigger = skillBuff.Trigger(),
        .probability = skillBuff.Ratio(),
        .duration = skillBuff.Duration(),
        .spacing = skillBuff.Frequence(),
        .cd = skillBuff.CD(),
        .lv = skillBuff.lv,
    };
    if (const auto type = skillBuff.BaseSkillBuffType())
        data.type2 = type->state;
    if (const auto row = skillBuff.BaseSkillBuff())
        data.effects = { row->eff1, row->eff2, row->eff3, row->eff4, row->eff5 };
    return CreateBuff(sourceType, data);
}

Ptr<BaseBuff> BuffController::AddBuff(SourceType sourceType, const User_skill_buff& skillBuff)
{
    const Ptr<BaseBuff> buff = CreateBuff(sourceType, skillBuff);
    AddBuff(buff, buff->id);
    return buff;
}

void BuffController::AddBuff(const Ptr<BaseBuff>& buff, int32_t id)
{
    if (std::ranges::find(buffs_, buff) != buffs_.end())
        return;
    if (buff->cd > 0) {
        const auto last = lastAdded_.find(id);
        if (last != lastAdded_.end() && float(Now() - last->second) < buff->cd)
            return;
        lastAdded_[id] = Now();
    }
    if (!buff->GetRandomResult() && buff->removeOnEnterProbability)
        return;
    buff->buffValue = this;
    buff->id = id;
    buff->Enter();
    buffs_.push_back(buff);
}

// While the buffs are being iterated, the entry only becomes null, so that the iteration stays valid.
void BuffController::RemoveBuff(const Ptr<BaseBuff>& buff)
{
    const auto place = buff ? std::ranges::find(buffs_, buff) : buffs_.end();
    if (place == buffs_.end())
        return;
    const Ptr<BaseBuff> held = std::exchange(*place, nullptr);
    if (walks_ == 0)
        buffs_.erase(place);
    held->Exit();
}

void BuffController::RemoveBuff(SourceType sourceType)
{
    for (const Ptr<BaseBuff>& buff : std::vector(buffs_)) {
        if (buff && buff->sourceType & sourceType)
            RemoveBuff(buff);
    }
}

void BuffController::Clear()
{
    for (const Ptr<BaseBuff>& buff : std::vector(buffs_))
        RemoveBuff(buff);
    while (!shields_.empty())
        RemoveHpAdd(shields_.front().id);
    lastAdded_.clear();
    ResetFrame();
}

bool BuffController::ExistsBuff(int32_t id) const
{
    return std::ranges::any_of(buffs_, [id](const Ptr<BaseBuff>& buff) { return buff && buff->id == id && buff->duration > 0; });
}

bool BuffController::ExistsBuff(std::span<const int32_t> ids) const
{
    return std::ranges::any_of(ids, [this](int32_t id) { return ExistsBuff(id); });
}

Ptr<BaseBuff> BuffController::FindBuff(const std::function<bool(const BaseBuff&)>& match) const
{
    const auto found = std::ranges::find_if(buffs_, [&match](const Ptr<BaseBuff>& buff) { return buff && match(*buff); });
    return found == buffs_.end() ? nullptr : *found;
}

void BuffController::Update()
{
    Tell([this](BaseBuff& buff) {
        const bool isDead = owner->IsDied() && (!buff.strictDead || !owner->object->ActiveInScene());
        if (isDead) // resets its cooldown, so that a revived fighter can get it at once
            lastAdded_.erase(buff.id);
        if (!buff.Update() || isDead)
            RemoveBuff(buff.shared_from_this());
    });
}

// Shields

float BuffController::hp() const
{
    float sum = 0;
    for (const HpAdd& shield : shields_)
        sum += shield.hp;
    return sum;
}

BuffController::HpAdd& BuffController::AddHPAdd(int32_t id, float hp, double time, float duration, std::function<void()> onRemove)
{
    auto place = std::ranges::find(shields_, id, &HpAdd::id);
    if (place == shields_.end())
        place = shields_.insert(place, HpAdd());
    *place = { id, hp, time, duration, std::move(onRemove) };
    std::ranges::stable_sort(
        shields_, [](const HpAdd& a, const HpAdd& b) { return a.duration != b.duration ? a.duration < b.duration : a.time > b.time; });
    return *std::ranges::find(shields_, id, &HpAdd::id);
}

const BuffController::HpAdd* BuffController::GetHpAdd(int32_t id) const
{
    const auto found = std::ranges::find(shields_, id, &HpAdd::id);
    return found == shields_.end() ? nullptr : &*found;
}

void BuffController::RemoveHpAdd(int32_t id)
{
    const auto found = std::ranges::find(shields_, id, &HpAdd::id);
    if (found == shields_.end())
        return;
    const std::function<void()> removed = std::move(found->onRemove);
    shields_.erase(found);
    if (removed)
        removed();
}

void BuffController::DoUpdateHpAdd(float loss)
{
    float left = std::abs(loss);
    for (HpAdd& shield : shields_) {
        const float taken = std::min(shield.hp, left);
        shield.hp -= taken;
        left -= taken;
    }
}

// BuffManager

void BuffManager::AddBuffController(const Controller& controller)
{
    if (std::ranges::find(controllers_, controller) == controllers_.end())
        controllers_.push_back(controller);
}

/// Resets the totals of all fighters before any buff is updated, as a buff can also change the totals of other fighters.
void BuffManager::OnFrame()
{
    std::erase_if(controllers_, [](const Controller& controller) { return !controller->owner; });
    const std::vector<Controller> all = controllers_;
    for (const Controller& controller : all)
        controller->ResetFrame();
    for (const Controller& controller : all)
        controller->Update();
}

}
