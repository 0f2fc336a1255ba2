/*
 * Connects the row types for battles with their tables and derives values from their text columns.
 * Accessors that return references work out their value through a Kept member, which holds it in
 * the row, so callers share one list and must not expect later changes of a column to show. Drops
 * go from a mode to its items and on to the object on the ground. A formula must pass Init before
 * GetRusult can succeed, and GetLink then names the formula that follows.
 */
#include "data/fights/rows.h"

#include "core/log.h"
#include "core/theworld.h"
#include "data/base/derive.h"
#include "data/base/table.h"
#include "data/fights/fightsdata.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

using namespace tables;

TABLE("base_fight", Base_fight, id, data)

const Ptr<FightsData>& Base_fight::jData() const
{
    // The column must hold a JSON object; parsing throws for malformed text, and as_object for any
    // other kind of value.
    return fights_([this] { return New<FightsData>(json::parse(data).as_object()); });
}

TABLE("base_enemy", Base_enemy, id, name, carrer, quality, enemyType, heroType, nation, hpNum, hp, pAtk, mAtk, pDef, mDef, pArP, mArP, crit,
    tenacity, hpAdvanceRate, pAtkUp, mAtkUp, pDefUp, mDefUp, pArPUp, mArPUp, critUp, tenacityUp, hitRecover, hitRecoverTime, mov,
    WalkForwardSpeed, RunForwardSpeed, RunToDashTime, DashForwardSpeed, RotateSpeed, urlSwf, urlPic, info, ai, summon, attacks, skill,
    energy, viewDis, focusDis, status, drawnRatio, urlAnima)

const std::vector<int32_t>& Base_enemy::summonIds() const
{
    return summonIds_([this] { return values::Numbers(summon); });
}

const std::vector<std::string>& Base_enemy::summonNames() const
{
    // Built from summonIds(), which fills its own list first if necessary, so the two can be
    // called in either order.
    return summonNames_([this] { return ModelsOf<Base_enemy>(summonIds()); });
}

const std::vector<Ptr<Base_skill>>& Base_enemy::listAtks() const
{
    return attacks_([this] { return RowsOf<Base_skill>(values::Numbers(attacks)); });
}

const std::vector<Ptr<Base_skill>>& Base_enemy::skills() const
{
    return skills_([this] {
        auto skills = RowsOf<Base_skill>(values::Numbers(skill));
        // The sort is stable, so skills with an equal `sort` keep the order in which the column
        // names them.
        std::ranges::stable_sort(skills, {}, [](const Ptr<Base_skill>& each) { return each->sort; });
        return skills;
    });
}

TABLE("base_ai", Base_ai, id, name, data, content, effect)

TABLE("base_drop_buff", Base_drop_buff, id, prefab, buffId, particle)

TABLE("base_drop_item", Base_drop_item, id, mode, eid, enemyType, dropName, dropBuffId, probability, amount, recycle, info)

namespace {

/// Returns true with this probability, in percent.
bool IsDrawn(int32_t probability) { return TheWorld().random.Share() * 100 < float(probability); }

}

const Ptr<Base_drop_buff>& Base_drop_item::DropBuff() const
{
    return buff_([this] { return DBH().GetBaseData<Base_drop_buff>(dropBuffId); });
}

std::optional<std::array<int32_t, 2>> Base_drop_item::Amounts() const
{
    const std::vector<std::string> parts = values::Split(amount);
    // Only exactly two parts make a range. An empty column, a single number or three numbers give
    // nothing.
    if (parts.size() != 2)
        return std::nullopt;
    return std::array { values::ParseInt(parts[0]), values::ParseInt(parts[1]) };
}

std::optional<std::vector<int32_t>> Base_drop_item::Recycle() const
{
    return recycle.empty() ? std::nullopt : std::optional(values::Numbers(recycle));
}

bool Base_drop_item::HasRecycle(int32_t r) const
{
    const auto all = Recycle();
    // An empty column contains no number at all, so the answer is false for every `r`.
    return all && std::ranges::find(*all, r) != all->end();
}

// With a probability of 25 the item drops when the random share is below 0.25; with 0 a share of 0
// still fails, because the comparison is strict.
bool Base_drop_item::CanDrop() const { return IsDrawn(probability); }

TABLE("base_drop_mode", Base_drop_mode, id, mode, probability, amount, info)

const std::vector<Ptr<Base_drop_item>>& Base_drop_mode::DropItems() const
{
    // The link is the column `mode` and not the row's id, so rows with the same mode get the same
    // items.
    return items_([this] { return DBH().SelectDB<Base_drop_item>("base_drop_item", "mode=?", {}, { mode }); });
}

bool Base_drop_mode::CanDrop() const { return IsDrawn(probability); }

namespace {

/// Returns the indices of the items whose member has this value.
std::vector<int32_t> PlacesOf(const std::vector<Ptr<Base_drop_item>>& items, int32_t Base_drop_item::* member, int32_t value)
{
    // Places count from 0 in the list passed in, in ascending order. For the callers this is
    // DropItems(), so the results fit GetDropItemByIndex.
    std::vector<int32_t> places;
    for (size_t i = 0; i < items.size(); ++i) {
        if ((*items[i]).*member == value)
            places.push_back(int32_t(i));
    }
    return places;
}

}

std::vector<int32_t> Base_drop_mode::GetDropIndexById(int32_t eid) const { return PlacesOf(DropItems(), &Base_drop_item::eid, eid); }
std::vector<int32_t> Base_drop_mode::GetDropIndexByType(int32_t type) const
{
    return PlacesOf(DropItems(), &Base_drop_item::enemyType, type);
}

Ptr<Base_drop_item> Base_drop_mode::GetDropItemByIndex(int32_t index) const
{
    // The test for negative numbers must come before the cast, which would turn -1 into a huge
    // index.
    return index < 0 || size_t(index) >= DropItems().size() ? nullptr : DropItems()[index];
}

Ptr<Base_drop_item> Base_drop_mode::GetDropItemById(int32_t id) const
{
    // This searches for the id of the drop row itself, whereas GetDropIndexById compares the id of
    // the enemy.
    const auto found = std::ranges::find(DropItems(), id, [](const Ptr<Base_drop_item>& item) { return item->id; });
    return found == DropItems().end() ? nullptr : *found;
}

TABLE("base_formula", Base_formula, id, state, data, returnType, link, info)

const std::vector<int32_t>& Base_formula::Links() const
{
    return links_([this] { return values::Numbers(link); });
}

int32_t Base_formula::GetLink(bool result) const
{
    const std::vector<int32_t>& all = Links();
    // The condition serves as index 0 or 1. Links 7 and 9 give 7 for true and 9 for false; a
    // single link 7 gives 7 in both cases. No links, or more than two, give -1.
    return all.empty() || all.size() > 2 ? -1 : all[all.size() == 2 && !result];
}

bool Base_formula::Init()
{
    // `rpn_` stays filled even if parsing fails, so a second call returns false without trying
    // again.
    if (data.empty() || rpn_)
        return false;
    return rpn_.emplace().Init(data, id);
}

/// Returns the type that the value must have, from the column `returnType`.
M::RPN::Kind Base_formula::ReturnKind() const
{
    using M::RPN::Kind;
    return returnType == 0 ? Kind::Bool : returnType == 1 ? Kind::Int : returnType == 2 ? Kind::Double : Kind::None;
}

M::RPN::RPNData& Base_formula::GetRusult(M::RPN::RPNProperty& prop, bool& result)
{
    // The row has a single result object, so this wipes the value that the previous call returned
    // by reference.
    calResult_.Reset();
    calResult_.ReturnType = ReturnKind();
    result = rpn_ && rpn_->Calculation(prop, calResult_);
    // A calculation that sets no value fails here too. Kind::None, for an unknown `returnType`,
    // accepts whatever comes out.
    if (calResult_.ReturnType != M::RPN::Kind::None && calResult_.SetType != calResult_.ReturnType) {
        result = false;
        spdlog::info("RPN 公式 id:{} 计算结果类型和返回类型不符,请检查!", id); // says that the value doesn't have the expected type
    }
    return calResult_;
}

bool Base_formula::CheckReturnType(const M::RPN::RPNData& data) const { return !Links().empty() || data.ReturnType == ReturnKind(); }

TABLE("base_relive", Base_relive, id, num, cost, hp, freeHp)

TABLE("base_newEnemysTip", Base_newEnemysTip, id, eid, name, info, skillInfo)
