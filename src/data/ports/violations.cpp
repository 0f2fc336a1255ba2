#include "data/ports/violations.h"

#include "data/records/account.h"
#include "data/ports/dataport.h"

static const bool registered = DataPort::violations.Register();

void Port_violation::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        queue.Load(row);
        onValueChanged();
    });
}
