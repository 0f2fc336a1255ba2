#pragma once

#include "platform/text/library.h"

#include "platform/describe.h"

#include <typeindex>

namespace text {

/// Fills a described record from a line of a content text and the lines indented below it. The words of the line, beginning with index
/// `word`, and its notes (name=value) set fields, as in Settings. Each indented line begins with the name of a field that is a record or a
/// list of records; it fills that record, or adds one to that list.
///
///     move Slash like=Blow totalFrames=21
///       hits 9 12 hitStrength=Heavy
///         hurtBoxes weapon1 radius=0.9
///
/// `like=NAME` begins with a copy of another record of the class, which must have been read before. If the first field of a class is a
/// text, it is the name of the record. A line for a list that begins with the name of an existing entry changes this entry.
void Fill(const Class& type, void* record, const Line& line, size_t word);
template <class Record> void Fill(Record& record, const Line& line, size_t word) { Fill(Class::Of<Record>(), &record, line, word); }

/// The records of one class that were read from content texts, so that `like=` can find them.
class RecordShelf : public Shelf {
public:
    /// Returns null if no content texts describe records of this class.
    static const RecordShelf* Of(const std::type_info& type);
    /// Copies the record of that name to `record`. Returns false if none of that name has been read yet.
    virtual bool CopyTo(void* record, std::string_view name) const = 0;

protected:
    RecordShelf(std::string_view kind, int order, const std::type_info& type);
};

/// All records of one class that content texts describe, by name: `text::Records<MoveInfo> moveInfos("move")`. A kind that refers to others
/// needs a higher `order`, so that it is read after them.
template <class Record> class Records : public RecordShelf {
public:
    explicit Records(std::string_view kind, int order = 0)
        : RecordShelf(kind, order, typeid(Record))
        , kind_(kind)
    {
    }

    void Add(const Line& line) override
    {
        const std::string& name = line.Word(1, "the name");
        if (records_.contains(name))
            line.Fail(fmt::format("there is a {} '{}' already", kind_, name));
        const Ptr<Record> record = New<Record>();
        Fill(*record, line, 1);
        records_.emplace(name, record);
    }

    /// Returns null if there is no record of that name. The result stays valid even after the texts are read again.
    Ptr<const Record> Find(std::string_view name) const
    {
        const auto found = records_.find(name);
        return found == records_.end() ? nullptr : found->second;
    }
    /// Throws if there is no record of that name.
    Ptr<const Record> Get(std::string_view name) const
    {
        if (const Ptr<const Record> found = Find(name))
            return found;
        throw std::out_of_range(fmt::format("there is no {} '{}'", kind_, name));
    }
    const std::map<std::string, Ptr<const Record>, std::less<>>& All() const { return records_; }

    bool CopyTo(void* record, std::string_view name) const override
    {
        const Ptr<const Record> found = Find(name);
        if (found)
            *static_cast<Record*>(record) = *found;
        return bool(found);
    }
    void Clear() override { records_.clear(); }

private:
    std::string_view kind_;
    std::map<std::string, Ptr<const Record>, std::less<>> records_;
};

}
