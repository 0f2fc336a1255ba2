#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

/// Formulas for battles. Damage and critical hits are texts in the table base_formula, such as "s_pAtkF*2-@min(t_pDefF,50)". Each is parsed
/// once and then computed many times.
namespace M::RPN {

enum class Kind : int8_t { None = -1, Bool, Int, Float, Double, Text };

/// The result of a formula (`SetType` is its type), and the type that the caller wants (`ReturnType`).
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

/// A variable such as "s_pAtkF" or "h_skillAtkType_i": whom it belongs to, its name, and optionally 'i' for a whole number or 'b' for a
/// boolean.
struct Variable {
    std::string head, key;
    char type = 0;
};

/// Provides the values of the variables in a formula.
class RPNProperty {
public:
    virtual ~RPNProperty() = default;
    /// Sets `data` to the variable's value, converted to the wanted type. Returns false if there is no such variable.
    virtual bool GetPropertyValue(const Variable& variable, RPNData& data) = 0;
};

/// Rounds to the nearest whole number; halves are rounded away from zero.
int32_t doubleToInt(double value);

/// One parsed formula. It isn't reentrant: don't call Calculation again before it has returned.
class RPNSimple {
public:
    /// Parses the text. Returns false if it is no valid formula.
    bool Init(std::string_view exp, int32_t id);
    /// Computes the formula. Returns false if that fails.
    bool Calculation(RPNProperty& prop, RPNData& data);

private:
    struct Operator;
    using Operand = std::variant<double, bool, const Variable*>;
    struct Token {
        const Operator* operation = nullptr; // null for an operand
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
