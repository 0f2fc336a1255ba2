#include "features/dungeons/model/herocontentsport.h"

#include "data/base/loads.h"
#include "data/dungeons/challengerecords.h"

static const bool registered = DataPort::heroContentsPort.Register()
    && Loads("user_copyactivity_famous", DataPort::heroContentsPort, &HeroContentsPort::Load)
    && Loads("user_copyactivity_famous_show", DataPort::heroContentsPort, &HeroContentsPort::LoadShow);

HeroContentsPort::HeroContentsPort()
    : queue(&User_copyactivity_famous::cid)
{
}

void HeroContentsPort::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}

void HeroContentsPort::LoadShow(const json::value& value)
{
    listShow.clear();
    ForEachRow(value, [this](const json::object& row) { listShow.push_back(NewRecord<User_copyactivity_famous_show>(row)); });
    onValueChangedShow();
}
