#include "data/ports/num2str.h"

#include "data/tables/heroes.h"
#include "data/ports/dataport.h"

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
