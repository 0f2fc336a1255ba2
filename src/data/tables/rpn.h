#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

/// Formulas of battles: damage and critical hits are texts in the table base_formula, such as "s_pAtkF*2-@min(t_pDefF,50)".
/// They are taken apart once and then only worked out.
namespace M::RPN {

enum class Kind : int8_t { None = -1, Bool, Int, Float, Double, Text };

/// A result, and the kind that is wanted of it.
struct RPNData {
    void Reset() { ReturnType = SetType = Kind::None; }
    void Set(bool value) { Bool = value, SetType = Kind::Bool; }
    void Set(int32_t value) { Int = value, SetType = Kind::Int; }
    void Set(double value) { Double = value, SetType = Kind::Double; }

    Kind ReturnType = Kind::None, SetType = Kind::None;
    bool Bool = false;
    int32_t Int = 0;
    double Double = 0;
};

/// A variable is written "s_pAtkF" or "h_skillAtkType_i": whose it is, its name, and perhaps 'i' for a whole number or
/// 'b' for a truth value.
struct Variable {
    std::string head, key;
    char type = 0;
};

/// Where the variables of a formula come from.
class RPNProperty {
public:
    virtual ~RPNProperty() = default;
    /// Puts the value into `data` in the kind that it wants. False when there is none.
    virtual bool GetPropertyValue(const Variable& variable, RPNData& data) = 0;
};

/// Half away from zero.
int32_t doubleToInt(double value);

/// One formula. It must not be worked out while it is being worked out.
class RPNSimple {
public:
    /// False when the text is no formula.
    bool Init(std::string_view exp, int32_t id);
    /// False when it cannot be worked out; what went wrong is in the log.
    bool Calculation(RPNProperty& prop, RPNData& data);

private:
    struct Operator;
    using Operand = std::variant<double, bool, const Variable*>;
    struct Token {
        const Operator* operation = nullptr; // none: an operand
        std::variant<double, bool, Variable> operand;
    };

    static const Operator* Take(std::string_view& text);
    void AddOperand(std::string_view text);
    bool Apply(const Operator& operation, RPNProperty& prop);

    int32_t id_ = -1;
    std::vector<Token> tokens_;
    std::vector<Operand> stack_;
};

}
