#include "platform/room/filter.h"

#include "platform/values/numbers.h"

#include <fmt/format.h>

namespace room {

namespace {

constexpr std::string_view Marks = "()=!'";

/// Returns the length of the next sign, word or quoted text.
size_t LengthOfNext(std::string_view text)
{
    if (text.starts_with("!="))
        return 2;
    if (text.starts_with('\''))
        return std::min(text.find('\'', 1), text.size() - 1) + 1;
    if (text.empty() || Marks.find(text[0]) != Marks.npos)
        return std::min<size_t>(1, text.size());
    return std::min(text.find_first_of(" ()=!'"), text.size());
}

/// Reads the value that a key is compared with: a text in quotes, or a number.
Value ReadOperand(std::string_view text)
{
    if (text.size() >= 2 && text.front() == '\'' && text.back() == '\'')
        return text.substr(1, text.size() - 2);
    const auto number = values::FindNumber<int32_t>(text);
    return number ? *number : throw std::invalid_argument(fmt::format("'{}' is neither a number nor a text in quotes", text));
}

}

Filter::Filter(std::string_view text)
    : left_(text)
{
    if (Skip(""))
        return;
    root_ = Either();
    if (!Skip(""))
        Throw("the end");
}

/// Reads conditions that are joined by OR.
Filter::Test Filter::Either()
{
    Test test = Both();
    while (Skip("OR"))
        test = [test, other = Both()](const Keys& keys) { return test(keys) || other(keys); };
    return test;
}

/// Reads conditions that are joined by AND.
Filter::Test Filter::Both()
{
    Test test = Single();
    while (Skip("AND"))
        test = [test, other = Single()](const Keys& keys) { return test(keys) && other(keys); };
    return test;
}

/// Reads a comparison, or an expression in parentheses.
Filter::Test Filter::Single()
{
    if (!Skip("("))
        return Comparison(Next());
    if (++nesting_ > MostNesting)
        throw std::invalid_argument("a filter is nested too deep");
    Test test = Either();
    --nesting_;
    if (!Skip(")"))
        Throw(")");
    return test;
}

/// Reads the rest of a comparison, after its key.
Filter::Test Filter::Comparison(std::string key)
{
    if (key.empty() || Marks.find(key[0]) != Marks.npos)
        Throw("a key");
    const bool isEqual = Skip("=");
    if (!isEqual && !Skip("!="))
        Throw("= or !=");
    return [key = std::move(key), isEqual, operand = ReadOperand(Next())](const Keys& keys) {
        const Value* value = keys.Find(key);
        return (value && *value == operand) == isEqual;
    };
}

/// Returns the next word, operator or quoted text.
std::string Filter::Next()
{
    left_.remove_prefix(std::min(left_.find_first_not_of(' '), left_.size()));
    const std::string_view next = left_.substr(0, LengthOfNext(left_));
    left_.remove_prefix(next.size());
    return std::string(next);
}

/// Skips `word` if it comes next, and returns whether it did. An empty `word` stands for the end of the text.
bool Filter::Skip(std::string_view word)
{
    const std::string_view before = left_;
    if (Next() == word)
        return true;
    left_ = before;
    return false;
}

void Filter::Throw(std::string_view wanted) const
{
    throw std::invalid_argument(fmt::format("a filter needs {} before '{}'", wanted, left_));
}

}
