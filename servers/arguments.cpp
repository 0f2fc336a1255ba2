#include "servers/arguments.h"

#include "core/log.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/values/utf8.h"
#include "servers/game.h"

#include <cmath>
#include <set>

namespace server {

namespace {

using Argument = Arguments::Argument;

constexpr size_t mostEntries = 500; // in an argument that is a list

// ---- Reading descriptions ----

/// Removes the next word of a description and returns it. A brace or comma is a word of its own.
std::string_view Word(std::string_view& text)
{
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    const size_t end = std::min(text.find_first_of(" ,{}"), text.size());
    const std::string_view word = text.substr(0, std::max<size_t>(end, text.empty() ? 0 : 1));
    text.remove_prefix(word.size());
    return word;
}

std::string_view Next(std::string_view text) { return Word(text); }

std::vector<Argument> ReadAll(std::string_view& text);

/// Reads the type of an argument: a word of `types`, a range such as "1-5", an object in braces, or a table whose rows the player must own.
void ReadType(Argument& argument, std::string_view word, std::string_view& text)
{
    constexpr std::array<std::string_view, 8> types { "number", "flag", "share", "text", "ids", "numbers", "list", "player" };
    const auto known = std::ranges::find(types, word);
    if (known != types.end()) {
        argument.type = Argument::Type(known - types.begin());
        argument.most = argument.type == Argument::Text ? 100 : INT32_MAX;
        if (const std::string_view next = Next(text); argument.type == Argument::Text && !next.empty() && next != "," && next != "}")
            argument.most = values::ParseLong(Word(text));
    } else if (const size_t dash = word.find('-', 1); dash != word.npos) {
        argument.least = values::ParseLong(word.substr(0, dash));
        argument.most = values::ParseLong(word.substr(dash + 1));
    } else if (word == "{") {
        argument.type = Argument::Object;
        argument.members = ReadAll(text);
    } else if (word.find('_') != word.npos) {
        argument.type = Argument::Own;
        argument.rows = values::EntryOfAll(word, 0, '.');
        argument.column = word.find('.') == word.npos ? "id" : values::EntryOfAll(word, 1, '.');
    } else {
        throw std::invalid_argument(fmt::format("there is no type \"{}\"", word));
    }
}

/// Reads the descriptions of arguments up to the end of the text or of the object.
std::vector<Argument> ReadAll(std::string_view& text)
{
    std::vector<Argument> all;
    for (std::string_view word = Word(text); !word.empty() && word != "}"; word = Word(text)) {
        if (word == ",")
            continue;
        Argument& argument = all.emplace_back();
        argument.mayLack = word.ends_with('?');
        argument.name = word.substr(0, word.size() - (argument.mayLack ? 1 : 0));
        ReadType(argument, Word(text), text);
    }
    return all;
}

// ---- Reading requests ----

json::object ReadMembers(Player& player, const std::vector<Argument>& arguments, const json::object& params);

int64_t Within(int64_t number, const Argument& argument)
{
    return number >= argument.least && number <= argument.most ? number : throw std::out_of_range("the number is out of range");
}

std::string ReadText(const json::value& value, const Argument& argument)
{
    const std::string text = value.is_string() ? std::string(value.get_string()) : std::to_string(value.as_int64());
    if (!values::IsText(text) || values::Utf16Length(text) > size_t(argument.most))
        throw std::out_of_range("the text is too long or broken");
    return text;
}

/// Reads a text such as "12,15" with whole numbers. They mustn't be negative and, unless `mayRepeat`, only 0 may occur twice.
std::string ReadIds(const json::value& value, bool mayRepeat)
{
    const std::vector<int32_t> ids = values::Numbers(values::TextForm(value));
    std::multiset<int32_t> sorted(ids.begin(), ids.end());
    const auto isWrong = [&](int32_t id) { return id < 0 || (!mayRepeat && id != 0 && sorted.count(id) > 1); };
    if (ids.size() > mostEntries || std::ranges::any_of(ids, isWrong))
        throw std::out_of_range("the list is too long, or names something twice");
    return values::Join(ids);
}

json::array ReadList(const json::value& value)
{
    json::array list;
    for (const json::value& each : value.as_array())
        list.emplace_back(ReadText(each, { .type = Argument::Text, .most = 100 }));
    return list.size() <= mostEntries ? list : throw std::out_of_range("the list is too long");
}

bool ReadFlag(const json::value& value) { return value.is_int64() ? value.get_int64() != 0 : values::ParsedBool(value); }

double ReadShare(const json::value& value)
{
    const double share = values::ParsedDouble(value);
    return std::isnan(share) ? throw std::out_of_range("the share is no number") : std::clamp(share, 0., 1.);
}

/// Reads an id or another value of one of the player's own rows. Refuses the request if there is no such row.
int64_t ReadOwn(Player& player, const json::value& value, const Argument& argument)
{
    const int64_t id = values::ParsedLong(value);
    return player.HasRow(argument.rows, id, argument.column) ? id : throw Refusal({ "That isn't there any more.", "该内容已不存在" });
}

json::value ReadValue(Player& player, const json::value& value, const Argument& argument)
{
    switch (argument.type) {
    case Argument::Number: return Within(values::ParsedLong(value), argument);
    case Argument::Flag: return ReadFlag(value);
    case Argument::Share: return ReadShare(value);
    case Argument::Text: return json::value(ReadText(value, argument));
    case Argument::Ids: return json::value(ReadIds(value, /*mayRepeat=*/false));
    case Argument::Numbers: return json::value(ReadIds(value, /*mayRepeat=*/true));
    case Argument::List: return ReadList(value);
    case Argument::Somebody: return int64_t(player.Other(values::ParsedLong(value)).Uid());
    case Argument::Own: return ReadOwn(player, value, argument);
    case Argument::Object: return ReadMembers(player, argument.members, value.as_object());
    }
    return nullptr;
}

json::object ReadMembers(Player& player, const std::vector<Argument>& arguments, const json::object& params)
{
    json::object read;
    for (const Argument& argument : arguments) {
        const json::value* value = params.if_contains(argument.name);
        if (!value || value->is_null()) {
            if (!argument.mayLack)
                throw std::invalid_argument(argument.name + " is missing");
            continue;
        }
        try {
            read[argument.name] = ReadValue(player, *value, argument);
        } catch (const std::logic_error& error) {
            throw std::invalid_argument(fmt::format("{}: {}", argument.name, error.what()));
        }
    }
    return read;
}

}

Arguments::Arguments(std::string_view description)
    : all_(ReadAll(description))
{
}

json::object Arguments::Read(Player& player, const json::object& params) const
try {
    return ReadMembers(player, all_, params);
} catch (const std::invalid_argument& error) {
    spdlog::warn("a request of {} was refused: {}", player.Uid(), error.what());
    throw Refusal({ "This request can't be answered.", "无法处理该请求" });
}

}
