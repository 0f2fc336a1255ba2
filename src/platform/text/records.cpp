#include "platform/text/records.h"

#include "platform/text/settings.h"

namespace text {

namespace {

constexpr std::string_view like = "like";

std::map<std::type_index, const RecordShelf*>& Shelves()
{
    // created on first use, because classes are registered before main in no fixed order
    static std::map<std::type_index, const RecordShelf*> shelves;
    return shelves;
}

/// Fills the record with a copy of an earlier one, if the line names one to begin with.
void BeginLike(const Class& type, void* record, const Line& line)
{
    const auto note = std::ranges::find(line.notes, like, &std::pair<std::string, std::string>::first);
    if (note == line.notes.end())
        return;
    const RecordShelf* shelf = RecordShelf::Of(*type.type);
    if (!shelf)
        line.Fail(fmt::format("no texts describe a {} to begin with", type.name));
    if (!shelf->CopyTo(record, note->second))
        line.Fail(fmt::format("nothing named '{}' was read before", note->second));
}

/// Returns whether `name` is the value of the record's first field.
bool IsNamed(const Class& type, const void* record, std::string_view name)
{
    const auto fields = type.AllFields();
    if (fields.empty() || fields[0]->type != &ValueTypeOf<std::string>())
        return false;
    bool isSame = false;
    fields[0]->View(record, [&](const void* value) { isSame = *static_cast<const std::string*>(value) == name; });
    return isSame;
}

/// Returns the record that an indented line fills: the one in the field, an existing entry of a list, or a new one.
void* RecordFor(const Class& type, const ValueType& field, void* value, const Line& line)
{
    if (!field.addRecord)
        return field.recordAt(value, 0);
    for (size_t i = 0; line.words.size() > 1; ++i) {
        void* const known = field.recordAt(value, i);
        if (!known)
            break;
        if (IsNamed(type, known, line.words[1]))
            return known;
    }
    return field.addRecord(value);
}

/// Fills the field that an indented line names. It must be a record or a list of records.
void FillField(const Class& type, void* record, const Line& line)
{
    const Field* field = line.words.empty() ? nullptr : type.FindField(line.words[0]);
    if (!field)
        line.Fail(fmt::format("{} has no field '{}'", type.name, line.words.empty() ? line.text : line.words[0]));
    const Class* inner = field->type->record ? Class::Find(*field->type->record) : nullptr;
    if (!inner)
        line.Fail(fmt::format("{} is no record", field->name));
    field->Edit(record, [&](void* value) { Fill(*inner, RecordFor(*inner, *field->type, value, line), line, 1); });
}

}

RecordShelf::RecordShelf(std::string_view kind, int order, const std::type_info& type)
    : Shelf(kind, order)
{
    Shelves()[type] = this;
}

const RecordShelf* RecordShelf::Of(const std::type_info& type)
{
    const auto found = Shelves().find(type);
    return found == Shelves().end() ? nullptr : found->second;
}

void Fill(const Class& type, void* record, const Line& line, size_t word)
{
    BeginLike(type, record, line);
    line.Here([&] { Settings(type, line, word, { like }).ToRecord(record); });
    for (const Line& below : line.below)
        FillField(type, record, below);
}

}
