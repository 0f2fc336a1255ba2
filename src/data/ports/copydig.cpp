/*
 * Keeps one record, refreshed by each load before listeners get it; Destroy drops the listeners
 * and the record.
 */
#include "data/ports/copydig.h"

#include "data/records/challenge.h"
#include "data/ports/loads.h"

static const bool registered = DataPort::copyDig.Register();

void Port_copyActivity_dig::Load(const json::value& value)
{
    Refresh(userVo, value);
    onValueChanged(userVo);
}

void Port_copyActivity_dig::Destroy()
{
    onValueChanged.RemoveAll();
    userVo = nullptr;
}
