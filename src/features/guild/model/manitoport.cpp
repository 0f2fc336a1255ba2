#include "features/guild/model/manitoport.h"

#include "data/ports/loads.h"
#include "data/records/manito.h"

static const bool known = DataPort::manito.Register() && Loads("user_guild_manito", DataPort::manito, &Manito_port::LoadManitoUser)
    && Loads("manitoList", DataPort::manito, &Manito_port::LoadManitoList);

void Manito_port::LoadManitoUser(const json::value& value)
{
    Refresh(userManito, value);
    onValueChanged();
}

void Manito_port::LoadManitoList(const json::value& value)
{
    listManito.clear();
    ForEachRow(value, [this](const json::object& row) { listManito.push_back(NewRecord<User_guild_manito>(row)); });
    onValueChangedList();
}
