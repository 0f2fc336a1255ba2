#pragma once

#include "data/tables/rpn.h"

#include "core/managers.h"

#include <map>

struct Base_formula;

namespace M {

struct Hit;

namespace Battle {
class BattleStageObject;
}

namespace RPN {

/// Works out the formulas of the tables for a hit: `RPNManager::I()->Calculate<double>(13, hit, attacker, target)`. They are taken apart
/// once and stay for the whole run.
class RPNManager : public BaseISingleton<RPNManager> {
public:
    void Init() override { InitFormula(); }
    /// Reads the table, if that hasn't been done yet.
    void InitFormula();

    /// Nothing when there is no such formula for battles, or it can't be worked out; why is in the log.
    template <class T>
    std::optional<T> Calculate(int32_t id, const Hit& hit, const Battle::BattleStageObject* self, const Battle::BattleStageObject* target)
    {
        RPNData data;
        data.ReturnType = std::same_as<T, bool> ? Kind::Bool : std::same_as<T, int32_t> ? Kind::Int : Kind::Double;
        if (!Calculate(id, hit, self, target, data))
            return std::nullopt;
        if constexpr (std::same_as<T, bool>)
            return data.Bool;
        else if constexpr (std::same_as<T, int32_t>)
            return data.Int;
        else
            return data.Double;
    }

private:
    struct Variables;

    bool Calculate(
        int32_t id, const Hit& hit, const Battle::BattleStageObject* self, const Battle::BattleStageObject* target, RPNData& data);
    /// Calculates a formula, then the one that its result links to, and so on. `data` gets the result of the last one.
    bool getNormalDamage(Base_formula& formula, RPNProperty& properties, RPNData& data) const;
    Base_formula* Find(int32_t id) const;

    std::map<int32_t, Ptr<Base_formula>> formulaDic;
};

}

}
