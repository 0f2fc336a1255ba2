#pragma once

#include "data/base/dataport.h"
#include "data/base/recordlist.h"
#include "net/replykeys.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

/// Registers the function of a port that loads a key of server replies. It stands beside the port's code: `static const bool registered =
/// DataPort::rune.Register() && Loads("user_rune", DataPort::rune, &Port_Rune::Load);`
template <class T>
bool Loads(std::string_view key, const PortOf<T>& port, void (T::*load)(const json::value&))
{
    return OnReplyKey(key, [&port, load](const json::value& value, const json::object&) { ((*port).*load)(value); });
}

/// Registers a number of a port that is read from a key of server replies.
template <class T>
bool Loads(std::string_view key, const PortOf<T>& port, int32_t T::* member)
{
    return OnReplyKey(key, [&port, member](const json::value& value, const json::object&) { (*port).*member = values::ParsedInt(value); });
}

/// Creates the record from a row, or refreshes it if it already exists.
template <class T, class Row>
void Refresh(Ptr<T>& record, const Row& row)
{
    if (record)
        record->SetData(row);
    else
        record = NewRecord<T>(row);
}

/// Creates records from an array. Returns an empty list if the value is no array.
template <class T>
std::vector<Ptr<T>> NewList(const json::value& value)
{
    std::vector<Ptr<T>> list;
    if (value.is_array())
        ForEachRow(value, [&](const json::object& row) { list.push_back(NewRecord<T>(row)); });
    return list;
}
