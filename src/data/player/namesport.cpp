#include "data/player/namesport.h"

#include "data/base/dataport.h"
#include "data/heroes/rows.h"

static const bool registered = DataPort::num2str.Register();

void Port_Number2String::Reset()
{
    n2s.Clear();
    Init();
}

std::string Port_Number2String::GetData(ENumber2String enmu, int32_t index)
{
    if (enmu == ENumber2String::CAREER || enmu == ENumber2String::CAREER_NAME) {
        if (const std::string name(Base_career::GetName(index)); !name.empty())
            return name;
    }
    return n2s.GetData(enmu, index);
}
