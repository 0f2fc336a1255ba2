#include "features/dungeons/model/starboxport.h"

#include "data/ports/loads.h"
#include "data/records/copy.h"

static const bool known = DataPort::starBox.Register() && Loads("user_star_box", DataPort::starBox, &StarBoxPort::Load);

void StarBoxPort::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}
