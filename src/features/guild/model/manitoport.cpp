#include "features/guild/model/manitoport.h"

#include "data/base/loads.h"
#include "data/base/rows.h"
#include "data/guild/personalrecords.h"
#include "data/guild/rows.h"

static const bool registered = DataPort::manito.Register() && Loads("user_guild_manito", DataPort::manito, &Manito_port::LoadManitoUser)
    && Loads("manitoList", DataPort::manito, &Manito_port::LoadManitoList);

std::string Manito_port::getBaseDataFirst(std::string_view type)
{
    const auto row = Rows<Base_guild_manito>().First([type](const Base_guild_manito& each) { return each.type == type; });
    return row ? row->value : "";
}

void Manito_port::LoadManitoUser(const json::value& value)
{
    Refresh(userData, value);
    onValueChanged();
}

void Manito_port::LoadManitoList(const json::value& value)
{
    listData.clear();
    ForEachRow(value, [this](const json::object& row) { listData.push_back(NewRecord<User_guild_manito>(row)); });
    onValueChangedList();
}
