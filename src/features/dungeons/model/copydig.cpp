#include "features/dungeons/model/copydig.h"

#include "data/base/loads.h"
#include "data/dungeons/challengerecords.h"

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
