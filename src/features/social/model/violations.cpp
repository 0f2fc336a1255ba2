#include "features/social/model/violations.h"

#include "data/base/dataport.h"
#include "data/social/records.h"

static const bool registered = DataPort::violations.Register();

void Port_violation::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        queue.Load(row);
        onValueChanged();
    });
}
