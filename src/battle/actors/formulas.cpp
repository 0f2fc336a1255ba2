#include "battle/actors/formulas.h"

#include "battle/actors/battlestageobject.h"
#include "battle/actors/hits/hit.h"
#include "battle/fighter/moves/moveinfo.h"
#include "data/base/rows.h"
#include "data/fights/fightrolevo.h"
#include "data/fights/rows.h"
#include "data/fights/skilldata.h"
#include "data/skills/records.h"
#include "platform/values/numbers.h"

DESCRIBE(M::RPN::RPNManager)

namespace M::RPN {

namespace {

using Fighter = Battle::BattleStageObject;
using Values = CharacterInfo;

struct Stat {
    std::string_view key;
    float (*read)(const Fighter& object, const Values& values, const Buff::BuffValues& buffs);
};

#define STAT(key, value)                                                                                                                   \
    Stat                                                                                                                                   \
    {                                                                                                                                      \
        key, [](const Fighter& object [[maybe_unused]], const Values& v [[maybe_unused]], const Buff::BuffValues& b [[maybe_unused]]) {    \
            return float(value);                                                                                                           \
        }                                                                                                                                  \
    }

/// The values of the attacker and the target that formulas may use, by their names in the tables.
constexpr Stat stats[] {
    STAT("hero", v.fightRoleVo ? v.fightRoleVo->userPet != nullptr : false), // 1 for heroes of players, 0 for all others
    STAT("weak", v.weakProperty()),
    STAT("hpMax", object.LifePoints()),
    STAT("hp", object.CurrentLifePoints()),
    STAT("mpMax", object.GaugePoints()),
    STAT("mp", object.CurrentGaugePoints()),
    STAT("pAtk", v.AttackPhy()),
    STAT("pAtkB", v.currentAttackPhy()),
    STAT("pAtkF", v.finalAttackPhy()),
    STAT("mAtk", v.AttackMag()),
    STAT("mAtkB", v.currentAttackMag()),
    STAT("mAtkF", v.finalAttackMag()),
    STAT("pDef", v.DefensivePhy()),
    STAT("pDefB", v.currentDefensivePhy()),
    STAT("pDefF", v.finalDefensivePhy()),
    STAT("mDef", v.DefensiveMag()),
    STAT("mDefB", v.currentDefensiveMag()),
    STAT("mDefF", v.finalDefensiveMag()),
    STAT("pPen", v.PenPhy()),
    STAT("pPenB", v.currentPenPhy()),
    STAT("pPenF", v.finalPenPhy()),
    STAT("mPen", v.PenMag()),
    STAT("mPenB", v.currentPenMag()),
    STAT("mPenF", v.finalPenMag()),
    STAT("ten", v.Tenacity()),
    STAT("tenF", v.finalTenacity()),
    STAT("tenRate", b.tenacity),
    STAT("tenRateM", b.tenacityMultiple),
    STAT("crit", v.Crit()),
    STAT("critF", v.finalCrit()),
    STAT("critRate", b.critRate + b.critRateTemp),
    STAT("critRateM", b.critRateMultiple + b.critRateMultipleTemp),
    STAT("critMNB", b.critNew + b.critNewTemp),
    STAT("critMB", b.crit + b.critTemp),
    STAT("critMMB", b.critMultiple + b.critMultipleTemp),
    STAT("hurt", b.hurt + b.hurtTemp),
    STAT("hurtM", b.hurtMultiply + b.hurtMultiplyTemp),
    STAT("bear", b.bearHurt + b.bearHurtTemp),
    STAT("bearM", b.bearHurtMultiply + b.bearHurtMultiplyTemp),
};

#undef STAT

/// Returns one of the `stats` of a fighter: nothing for an unknown name, and 0 for objects without combat values.
std::optional<double> StatOf(const Fighter* object, std::string_view key)
{
    const auto stat = std::ranges::find(stats, key, &Stat::key);
    if (!object || stat == std::end(stats))
        return std::nullopt;
    if (!object->characterInfo)
        return 0; // traps and other objects without combat values
    return stat->read(*object, *object->characterInfo, object->characterInfo->Buffs());
}

/// Looks up the value of the hit that a formula reads by this key. Empty if the key is unknown or the hit has no skill.
std::optional<double> HitValue(const Hit& hit, std::string_view key)
{
    if (key == "damageHit")
        return hit.damageValue.damageOnHit;
    if (key == "damagePct")
        return hit.damageValue.damagePercentage;
    if (key == "damageRec")
        return hit.damageValue.hitRecoverOnHit;
    const Ptr<SkillData> skill = hit.currentMoveInfo ? hit.currentMoveInfo->skillData : nullptr;
    if (!skill || !skill->us)
        return std::nullopt;
    return key == "skillData"   ? std::optional<double>(skill->us->Data())
        : key == "skillAtkType" ? std::optional<double>(skill->us->AtkType())
                                : std::nullopt;
}

}

struct RPNManager::Variables : RPNProperty {
    Variables(const RPNManager& manager, const Hit& hit, const Fighter* self, const Fighter* target)
        : manager(manager)
        , hit(hit)
        , self(self)
        , target(target)
    {
    }

    // Looks up a variable. Its head names the source: "h" the hit, "s" the attacker, "t" the target, "r" another formula.
    bool GetPropertyValue(const Variable& variable, RPNData& data) override
    {
        if (variable.head == "r")
            return Nested(variable.key, data);
        const std::optional<double> value = variable.head == "h" ? HitValue(hit, variable.key)
            : variable.head == "s"                               ? StatOf(self, variable.key)
            : variable.head == "t"                               ? StatOf(target, variable.key)
                                                                 : std::nullopt;
        if (!value || data.ReturnType == Kind::Bool)
            return false;
        if (data.ReturnType == Kind::Int)
            data.Set(doubleToInt(*value));
        else
            data.Set(*value);
        return true;
    }

    /// Reads the value of another formula. Fails if that formula is already being calculated, as it would refer to itself.
    bool Nested(const std::string& key, RPNData& data)
    {
        const std::optional<int32_t> id = values::FindNumber<int32_t>(key);
        Base_formula* formula = id ? manager.Find(*id) : nullptr;
        if (!formula || formula->IsStartFormula() || formula->IsEndFormula() || !formula->CheckReturnType(data)
            || std::ranges::find(open, *id) != open.end())
            return false;
        open.push_back(*id);
        const bool isDone = manager.getNormalDamage(*formula, *this, data);
        open.pop_back();
        return isDone;
    }

    const RPNManager& manager;
    const Hit& hit;
    const Fighter* self;
    const Fighter* target;
    std::vector<int32_t> open;
};

void RPNManager::InitFormula()
{
    if (!formulaDic.empty())
        return;
    for (const Ptr<Base_formula>& row : Rows<Base_formula>().All()) {
        const Ptr<Base_formula> formula = New<Base_formula>(*row); // Init changes the row, so work on a copy
        if (formula->Init())
            formulaDic[row->id] = formula;
        else
            spdlog::error("公式初始化数据异常 id:{} (this row of base_formula is invalid)", row->id);
    }
}

Base_formula* RPNManager::Find(int32_t id) const
{
    const auto found = formulaDic.find(id);
    return found == formulaDic.end() ? nullptr : found->second.get();
}

/// Calculates the value of a hit, beginning with the formula of this id. Returns false if a calculation can't begin with it, or if it
/// fails.
bool RPNManager::Calculate(int32_t id, const Hit& hit, const Fighter* self, const Fighter* target, RPNData& data)
{
    Base_formula* formula = Find(id);
    if (!self || !target || !formula || !formula->IsStartFormula())
        return false;
    Variables variables(*this, hit, self, target);
    return getNormalDamage(*formula, variables, data);
}

bool RPNManager::getNormalDamage(Base_formula& first, RPNProperty& properties, RPNData& data) const
{
    const Kind wanted = data.ReturnType;
    Base_formula* formula = &first;
    for (size_t steps = 0; steps <= formulaDic.size(); ++steps) { // the limit ends circular links
        bool isDone = false;
        const RPNData result = formula->GetRusult(properties, isDone);
        if (!isDone)
            break;
        // 0: the result is true or false, and chooses the next formula
        Base_formula* next = formula->returnType == 0 && !formula->IsEndFormula() ? Find(formula->GetLink(result.Bool)) : nullptr;
        if (next) {
            formula = next;
            continue;
        }
        if (result.SetType != wanted)
            break;
        data = result;
        return true;
    }
    spdlog::error("公式计算错误 id:{} (this formula gives no value of the wanted type)", formula->id);
    return false;
}

}
