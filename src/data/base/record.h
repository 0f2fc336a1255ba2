#pragma once

#include "platform/data.h"
#include "platform/ref.h"

#include <span>
#include <string_view>
#include <vector>

/// One key of a server row, and the member it fills.
struct RecordKey {
    std::string_view name;
    std::string_view member;
    ptrdiff_t offset;
    void (*read)(void* member, const json::value& from);
    bool required;
    /// Called after the key was read; null for most keys.
    void (*then)(void* record) = nullptr;
};

/// Describes how server rows fill the records of one class. The RECORD macro (see keys.h) creates it.
class RecordClass {
public:
    template <class T> static const RecordClass& Of()
    {
        static const RecordClass& found = Of(typeid(T));
        return found;
    }
    static const RecordClass& Of(const std::type_info& type);
    static std::span<const RecordClass* const> All();

    /// Fills the members of a record in the order of their description. Throws if a required key is missing or a value is wrong, and names
    /// the key; members that were read before keep their new values.
    void Fill(void* record, const json::object& row) const;
    /// Returns the key that fills the member at that offset in bytes.
    const RecordKey& KeyOf(ptrdiff_t offset) const;

    std::string_view name;
    const std::type_info* type = nullptr;
    std::vector<RecordKey> keys;
};

/// Returns the JSON object in a value. Throws if the value is anything else.
const json::object& RowOf(const json::value& from);
/// Logs the exception being handled, together with the row's first member, which is its id.
void ReportRow(const json::value& row);

/// Base of the client's copies of server rows. A copy is plain data, which is created from a row and refreshed from later replies. It is
/// refreshed in place, so whoever holds a pointer to it sees the new values.
///
/// If a class must do more at an update, it declares `void Update(const json::object& row)`, which calls Fill.
template <class T>
struct Record {
    void SetData(const json::value& row) { SetData(RowOf(row)); }
    void SetData(const json::object& row)
    {
        if constexpr (requires(T& self) { self.Update(row); })
            static_cast<T*>(this)->Update(row);
        else
            Fill(row);
    }

protected:
    void Fill(const json::object& row) { RecordClass::Of<T>().Fill(static_cast<T*>(this), row); }
};

/// Creates a record from a row. Throws if the row is wrong.
template <class T, class Row>
Ptr<T> NewRecord(const Row& row)
{
    const Ptr<T> made = New<T>();
    made->SetData(row);
    return made;
}
