#pragma once

#include "data/fights/formulas.h"

#include "core/managers.h"

#include <map>

struct Base_formula;

namespace M {

struct Hit;

namespace Battle {
class BattleStageObject;
}

namespace RPN {

/// Calculates the damage formulas of the tables: `RPNManager::I()->Calculate<double>(13, hit, attacker, target)`. Each formula is parsed
/// once and cached until the program ends.
class RPNManager : public BaseISingleton<RPNManager> {
public:
    void Init() override { InitFormula(); }
    /// Reads the table of formulas, unless that has been done already.
    void InitFormula();

    /// Returns nullopt when no battle formula has this id or its calculation fails. The reason is logged.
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
    /// Calculates a formula, then the one that its result links to, and so on. `data` gets the last result. Returns false if there is
    /// none of the type that `data` requests.
    bool getNormalDamage(Base_formula& formula, RPNProperty& properties, RPNData& data) const;
    Base_formula* Find(int32_t id) const;

    std::map<int32_t, Ptr<Base_formula>> formulaDic;
};

}

}
