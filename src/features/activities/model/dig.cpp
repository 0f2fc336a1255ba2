#include "features/activities/model/dig.h"

#include "data/activities/gamerecords.h"
#include "data/base/loads.h"
#include "data/base/search.h"

static const bool registered = DataPort::dig.Register() && Loads("delete_user_experience_dig", DataPort::dig, &Port_Dig::DeleteData)
    && Loads("user_experience_dig", DataPort::dig, &Port_Dig::Load);

void Port_Dig::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        queue.Load(row);
        onValueChanged();
    });
}

void Port_Dig::DeleteData(const json::value& value)
{
    if (const json::array* list = value.if_array()) {
        for (const json::value& each : *list)
            Guard(this, "removing a gem board", [&] { Delete(each); });
    } else if (!value.is_null()) {
        Delete(value);
    }
    onValueChanged();
}

/// Removes the board with this id, or all boards of a level if `which` is an object that names it by "edid".
void Port_Dig::Delete(const json::value& which)
{
    if (!which.is_object()) {
        queue.Remove(values::ParsedInt(which));
        return;
    }
    const int32_t level = values::ParsedInt(which.as_object().at("edid"));
    for (const auto& board : Where(queue, [&](const User_experience_dig& each) { return each.edid == level; }))
        queue.Remove(board->id);
}

Ptr<User_experience_dig> Port_Dig::GetUserByBaseID(int32_t edid) const
{
    return First(queue, [&](const User_experience_dig& board) { return board.edid == edid; });
}
