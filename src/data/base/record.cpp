#include "data/base/record.h"

#include "data/base/keys.h"
#include "platform/guard.h"

#include <fmt/format.h>

#include <typeindex>

namespace {

struct Registry {
    std::unordered_map<std::type_index, std::unique_ptr<RecordClass>> byType;
    std::vector<const RecordClass*> inOrder;
};

Registry& Known()
{
    static Registry registry;
    return registry;
}

/// Finds a key of a server row. Servers send keys in a fixed order, mostly that of our members, so the search begins at `next`.
const json::value* Find(const json::object& row, std::string_view key, size_t& next)
{
    const auto likely = row.begin() + next;
    const auto found = next < row.size() && likely->key() == key ? likely : row.find(key);
    if (found == row.end())
        return nullptr;
    next = found - row.begin() + 1;
    return &found->value();
}

}

const RecordClass& RecordClass::Of(const std::type_info& type)
{
    const auto found = Known().byType.find(type);
    return found != Known().byType.end() ? *found->second
                                         : throw std::logic_error(fmt::format("{} has no RECORD description", type.name()));
}

std::span<const RecordClass* const> RecordClass::All() { return Known().inOrder; }

void RecordClass::Fill(void* record, const json::object& row) const
{
    const RecordKey* current = nullptr;
    try {
        size_t next = 0;
        for (const RecordKey& key : keys) {
            current = &key;
            if (const json::value* value = Find(row, key.name, next)) {
                key.read(static_cast<char*>(record) + key.offset, *value);
                if (key.then)
                    key.then(record);
            } else if (key.required) {
                throw std::invalid_argument("is missing");
            }
        }
    } catch (const std::exception& error) {
        throw std::invalid_argument(fmt::format("{}.{}: {}", name, current->name, error.what()));
    }
}

const RecordKey& RecordClass::KeyOf(ptrdiff_t offset) const
{
    const auto found = std::ranges::find(keys, offset, &RecordKey::offset);
    return found != keys.end() ? *found : throw std::logic_error(fmt::format("no key fills that member of {}", name));
}

const json::object& RowOf(const json::value& from)
{
    const json::object* row = from.if_object();
    return row ? *row : throw std::invalid_argument(fmt::format("{} where an object belongs", values::KindName(from)));
}

namespace records {

std::vector<std::string> List(const json::value& from)
{
    const json::string* text = from.if_string();
    return text ? Split(*text) : Split(TextForm(from));
}

std::vector<std::string> FullList(const json::value& from) { return SplitAll(Text(from)); }

Description::Description(std::string_view name, const std::type_info& type, std::shared_ptr<void> (*make)())
{
    // `made_` tells how a server's row fills the record. `described_` is the general description that each class has.
    described_.record = make;
    made_.name = described_.name = name;
    made_.type = described_.type = &type;
}

void Description::AddKey(
    std::string_view name, ptrdiff_t offset, const ValueType& type, void (*read)(void* member, const json::value& from), bool required)
{
    made_.keys.push_back({ name, name, offset, read, required });
    detail::AddField(described_, name, type, offset);
}

bool Description::Register()
{
    auto kept = std::make_unique<RecordClass>(std::move(made_));
    Known().inOrder.push_back(kept.get());
    const std::type_index type = *kept->type;
    Known().byType.emplace(type, std::move(kept));
    return Class::Register(std::move(described_)); // ends the program if another class has the same name
}

}

void ReportRow(const json::value& row)
{
    const json::object* object = row.if_object();
    const bool isNamed = object && !object->empty();
    ReportFailure(nullptr,
        isNamed ? fmt::format("loading the row with {} {}", std::string_view(object->begin()->key()),
                      json::serialize(object->begin()->value()).substr(0, 40))
                : "loading a row");
}
