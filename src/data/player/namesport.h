#pragma once

#include "data/base/port.h"
#include "data/texts/number2string.h"

/// Translates numbers into names: of qualities, careers and ranks in a guild.
class Port_Number2String : public Port {
public:
    void Init() { n2s.Init(); }
    /// Reads the names again, for example after a change of language.
    void Reset();
    std::string GetData(ENumber2String enmu, int32_t index);
    void Destroy() override { n2s.Clear(); }

private:
    Number2String n2s;
};
