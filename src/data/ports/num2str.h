#pragma once

#include "port.h"

class Number2String;
enum class ENumber2String : int32_t;

/// Names for numbers: qualities, careers, duties in a guild.
class Port_Number2String : public Port {
public:
    Port_Number2String();
    ~Port_Number2String() override;

    void Init();
    /// Builds the names anew, as after a change of language.
    void Reset();
    std::string GetData(ENumber2String enmu, int32_t index);
    void Destroy() override;

private:
    std::unique_ptr<Number2String> n2s;
};
