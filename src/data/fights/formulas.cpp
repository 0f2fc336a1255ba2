/*
 * Turns the text of a battle formula into operands and operators in postfix order, then computes
 * it on a stack. Init splits the text at its signs and releases waiting operators by rank.
 * Calculation walks the resulting tokens and hands operators to Apply, which takes operands off
 * the stack and puts the result back. Variables stay unresolved in the tokens and are asked from
 * the RPNProperty when an operator needs them, so one parsed formula works with different sources
 * of values.
 */
#include "data/fights/formulas.h"

#include "core/log.h"
#include "core/theworld.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

#include <cmath>
#include <optional>

namespace M::RPN {

/// An operator, function or bracket of a formula. A lower rank binds tighter.
struct RPNSimple::Operator {
    // Apply tests ranges of these codes: Less to GreaterEqual compare numbers, and Equal to Or try
    // truth values first. Keep each group together and in this order.
    enum Code : uint8_t {
        Bracket,
        Sin,
        Cos,
        Tan,
        Max,
        Min,
        Pow,
        Ran,
        Mul,
        Div,
        Add,
        Sub,
        Less,
        LessEqual,
        Greater,
        GreaterEqual,
        Equal,
        NotEqual,
        And,
        Or,
        Comma,
        Unknown
    };

    std::string_view text;
    Code code;
    int8_t rank;
    // How many entries Apply takes off the stack. With 0, as for a comma, the stack stays as it
    // is.
    int8_t operands;
};

namespace {

constexpr std::string_view signs = "()@*/+-<>=!&|,#";

std::string_view Trimmed(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(blanks);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

// Init relies on this when it searches back for the '(' of a ')', since an unmatched one would
// empty its operator stack. The final count alone isn't enough: ")(" also ends at 0, hence the
// early return.
bool BracketsMatch(std::string_view text)
{
    int open = 0;
    for (const char c : text) {
        open += c == '(' ? 1 : c == ')' ? -1 : 0;
        if (open < 0)
            return false;
    }
    return open == 0;
}

/// Returns an operand as text for the log.
template <class Operand>
std::string Shown(const Operand& operand)
{
    if (const auto* variable = std::get_if<const Variable*>(&operand))
        return fmt::format("{}_{}", (*variable)->head, (*variable)->key);
    if (const bool* truth = std::get_if<bool>(&operand))
        return *truth ? "true" : "false";
    return fmt::format("{}", std::get<double>(operand));
}

/// Returns the value of an operand as a number, or nothing if it has none.
template <class Operand>
std::optional<double> Number(const Operand& operand, RPNProperty& prop)
{
    // A truth value has no number, so "true+1" fails instead of counting as 2.
    if (const double* number = std::get_if<double>(&operand))
        return *number;
    if (const auto* variable = std::get_if<const Variable*>(&operand)) {
        RPNData data { .ReturnType = Kind::Double };
        if (prop.GetPropertyValue(**variable, data) && data.SetType == Kind::Double)
            return data.Double;
    }
    return std::nullopt;
}

/// Returns an operand for a comparison. A variable that is marked as a whole number is rounded first.
template <class Operand>
std::optional<double> Compared(const Operand& operand, RPNProperty& prop)
{
    const auto* variable = std::get_if<const Variable*>(&operand);
    if (variable && (*variable)->type == 'i') {
        RPNData data { .ReturnType = Kind::Int };
        if (prop.GetPropertyValue(**variable, data) && data.SetType == Kind::Int)
            return data.Int;
    }
    return Number(operand, prop);
}

/// Returns the value of an operand as a truth value, or nothing if it has none.
template <class Operand>
std::optional<bool> Truth(const Operand& operand, RPNProperty& prop)
{
    if (const bool* truth = std::get_if<bool>(&operand))
        return *truth;
    // A variable without the mark 'b' yields nothing here, which lets Apply compare it as a number
    // for '=' and '!='.
    const auto* variable = std::get_if<const Variable*>(&operand);
    if (variable && (*variable)->type == 'b') {
        RPNData data { .ReturnType = Kind::Bool };
        if (prop.GetPropertyValue(**variable, data) && data.SetType == Kind::Bool)
            return data.Bool;
    }
    return std::nullopt;
}

/// Returns whether two numbers are equal in single precision, so that 0.1+0.2 is 0.3.
bool IsNear(double a, double b)
{
    const float x = float(a), y = float(b);
    // The tolerance is a millionth of the larger number, so 100 equals 100.00005 but not 100.001.
    // The tiny lower bound is needed for 0 and 0, because a difference of 0 isn't less than a
    // tolerance of 0.
    return std::abs(x - y) < std::max(1e-6f * std::max(std::abs(x), std::abs(y)), 8 * std::numeric_limits<float>::denorm_min());
}

}

int32_t doubleToInt(double value) { return int32_t(value > 0 ? value + .5 : value - .5); }

/// Returns the operator with which the text begins, and removes it from the text. Null if there is none.
const RPNSimple::Operator* RPNSimple::Take(std::string_view& text)
{
    using enum Operator::Code;
    // The first match wins, so longer signs must stand before their beginnings: "<=" before "<",
    // "!=" before "!", and the functions before "@". The table is static because tokens keep
    // pointers to its entries.
    static const Operator all[] = { { "@sin", Sin, 0, 1 }, { "@cos", Cos, 0, 1 }, { "@tan", Tan, 0, 1 }, { "@max", Max, 0, 2 },
        { "@min", Min, 0, 2 }, { "@pow", Pow, 0, 2 }, { "@ran", Ran, 0, 2 }, { "<=", LessEqual, 3, 2 }, { ">=", GreaterEqual, 3, 2 },
        { "!=", NotEqual, 4, 2 }, { "(", Bracket, 9, 0 }, { "*", Mul, 1, 2 }, { "/", Div, 1, 2 }, { "+", Add, 2, 2 }, { "-", Sub, 2, 2 },
        { "<", Less, 3, 2 }, { ">", Greater, 3, 2 }, { "=", Equal, 4, 2 }, { "&", And, 5, 2 }, { "|", Or, 5, 2 }, { ",", Comma, 6, 0 },
        { "@", Unknown, 7, 0 }, { "!", Unknown, 7, 0 } };
    for (const Operator& each : all) {
        if (text.starts_with(each.text)) {
            text.remove_prefix(each.text.size());
            return &each;
        }
    }
    return nullptr;
}

bool RPNSimple::Init(std::string_view exp, int32_t id)
{
    id_ = id;
    tokens_.clear();
    if (exp.empty() || !BracketsMatch(exp))
        return false;
    std::vector<const Operator*> open;
    const auto close = [&] {
        tokens_.push_back({ open.back(), {} });
        open.pop_back();
    };
    // Example: "s_pAtkF*2-@min(t_pDefF,50)" becomes s_pAtkF 2 * t_pDefF 50 , @min - in the tokens.
    // Operands go there at once, while operators wait in `open` until one that binds no tighter, a
    // ')' or the end releases them.
    for (std::string_view rest = exp; !rest.empty();) {
        const size_t sign = std::min(rest.find_first_of(signs), rest.size());
        AddOperand(Trimmed(rest.substr(0, sign)));
        rest.remove_prefix(sign);
        if (rest.empty() || rest.front() == '#') // '#' ends a formula
            break;
        if (rest.front() == ')') {
            while (open.back()->code != Operator::Bracket)
                close();
            open.pop_back();
            rest.remove_prefix(1);
            continue;
        }
        const Operator* next = Take(rest);
        if (next->code == Operator::Unknown && rest.size() < 3)
            return false; // no function has such a short name
        // Equal ranks are released too, so 8-3-2 is (8-3)-2 = 3. For the same reason '&' and '|',
        // which share a rank, are computed from left to right. A '(' releases nothing and shields
        // the operators below it until its ')'. A comma has a high rank and so finishes the whole
        // argument before it.
        while (
            next->code != Operator::Bracket && !open.empty() && open.back()->code != Operator::Bracket && open.back()->rank <= next->rank)
            close();
        open.push_back(next);
    }
    while (!open.empty())
        close();
    // Each token adds at most one entry, so the stack never has to grow during a calculation.
    stack_.reserve(tokens_.size());
    return true;
}

/// Adds a number, a truth value or a variable to the formula.
void RPNSimple::AddOperand(std::string_view text)
{
    // Nothing stands between neighbouring signs, such as ")" and "*", so an empty text is normal
    // here.
    if (text.empty())
        return;
    if (const auto number = values::FindNumber<double>(text)) {
        tokens_.push_back({ nullptr, *number });
    } else if (text == "true" || text == "false") {
        tokens_.push_back({ nullptr, text == "true" });
    } else {
        const std::string_view type = values::EntryOfAll(text, 2, '_');
        tokens_.push_back({ nullptr,
            Variable { std::string(values::EntryOfAll(text, 0, '_')), std::string(values::EntryOfAll(text, 1, '_')),
                type.empty() ? '\0' : type[0] } });
    }
}

bool RPNSimple::Calculation(RPNProperty& prop, RPNData& data)
{
    stack_.clear();
    for (const Token& token : tokens_) {
        if (!token.operation)
            std::visit(
                [&](const auto& operand) {
                    // The stack gets only a pointer into tokens_, which spares copying the
                    // strings. Such pointers hold only until Init changes the tokens.
                    if constexpr (std::is_same_v<std::decay_t<decltype(operand)>, Variable>)
                        stack_.push_back(&operand);
                    else
                        stack_.push_back(operand);
                },
                token.operand);
        else if (!Apply(*token.operation, prop))
            return false;
    }
    // More than one entry means that operands were left over, as in "1,2" without a function; none
    // means that there was no operand.
    if (stack_.size() != 1)
        return false;
    if (const bool* truth = std::get_if<bool>(&stack_[0]))
        data.Set(*truth);
    else if (const double* number = std::get_if<double>(&stack_[0]))
        data.ReturnType == Kind::Int ? data.Set(doubleToInt(*number)) : data.Set(*number);
    return true; // the result can be empty if the formula is only a variable; the caller checks that
}

/// Replaces the operands on top of the stack by the operation's result. Returns false if that fails.
bool RPNSimple::Apply(const Operator& operation, RPNProperty& prop)
{
    using enum Operator::Code;
    // A comma has done its work during parsing. Both arguments must stay on the stack for the
    // function that follows.
    if (operation.operands == 0)
        return true;
    if (stack_.size() < size_t(operation.operands))
        return false;
    // These are copies because the resize below removes the originals. For a function with one
    // operand, left and right are the same entry.
    const Operand right = stack_.back();
    const Operand left = stack_[stack_.size() - operation.operands];
    stack_.resize(stack_.size() - operation.operands);
    const auto fail = [&](std::string_view why) {
        spdlog::error("formula {}: {} at '{}' of {} and {}", id_, why, operation.text, Shown(left), Shown(right));
        return false;
    };
    const auto push = [&](auto value) {
        stack_.push_back(value);
        return true;
    };
    if (operation.code >= Equal && operation.code <= Or) {
        // Both sides are always evaluated, so "false&x" still fails if x has no truth value. '='
        // and '!=' go on to compare numbers unless both sides are truth values.
        const auto a = Truth(left, prop), b = Truth(right, prop);
        if (a && b)
            return push(operation.code == Equal  ? *a == *b
                    : operation.code == NotEqual ? *a != *b
                    : operation.code == And      ? *a && *b
                                                 : *a || *b);
        if (operation.code == And || operation.code == Or)
            return fail("no truth value");
    }
    const bool compares = operation.code >= Less && operation.code <= GreaterEqual;
    const auto a = compares ? Compared(left, prop) : Number(left, prop), b = compares ? Compared(right, prop) : Number(right, prop);
    if (!a || !b)
        return fail("no value");
    switch (operation.code) {
    case Sin: return push(std::sin(*a));
    case Cos: return push(std::cos(*a));
    case Tan: return push(std::tan(*a));
    case Max: return push(std::max(*a, *b));
    case Min: return push(std::min(*a, *b));
    case Pow: return push(std::pow(*a, *b));
    // Drawn anew in each calculation: between 10 and 20, a share of 0.25 gives 12.5.
    case Ran: return push(double(float(*a) + (float(*b) - float(*a)) * TheWorld().random.Share()));
    case Mul: return push(*a * *b);
    case Div: return *b == 0 ? fail("division by 0") : push(*a / *b);
    case Add: return push(*a + *b);
    case Sub: return push(*a - *b);
    case Less: return push(*a < *b);
    case LessEqual: return push(*a <= *b);
    case Greater: return push(*a > *b);
    case GreaterEqual: return push(*a >= *b);
    case Equal: return push(IsNear(*a, *b));
    case NotEqual: return push(!IsNear(*a, *b));
    default: return false;
    }
}

}
