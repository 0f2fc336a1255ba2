#include "data/texts/number2string.h"

#include "data/texts/language.h"

using M::Language;

namespace {

/// Returns the texts with these numbers. 0 stands for an empty text.
std::vector<std::string> Texts(std::initializer_list<int32_t> ids)
{
    std::vector<std::string> texts;
    for (const int32_t id : ids)
        texts.push_back(id ? Language::DebugGet(id) : "");
    return texts;
}

}

std::string Number2String::GetData(ENumber2String enmu, int32_t index)
{
    if (dict.empty())
        dict = { { ENumber2String::QUALITY_CH, QUALITY_CH() }, { ENumber2String::QUALITY, Texts({ 0, 358, 359, 360, 361, 362 }) },
            { ENumber2String::CAREER, Texts({ 0, 19037, 19038, 19039, 19040, 19041 }) }, { ENumber2String::GUILD_DUTY, GUILD_DUTY() },
            { ENumber2String::RANK_LIST_INFO, RANK_LIST_INFO() } };
    const auto found = dict.find(enmu);
    return found != dict.end() && index >= 0 && size_t(index) < found->second.size() ? found->second[size_t(index)] : "";
}

std::vector<std::string> Number2String::QUALITY_CH() { return Texts({ 0, 19032, 19033, 19034, 19035, 19036 }); }
std::vector<std::string> Number2String::QUALITY() { return Texts({ 357, 358, 359, 360, 361, 362 }); }
std::vector<std::string> Number2String::CAREER() { return Texts({ 0, 19037, 19038, 19039 }); }
std::vector<std::string> Number2String::GUILD_DUTY() { return Texts({ 19042, 19043, 19044 }); }
std::vector<std::string> Number2String::RANK_LIST_INFO() { return Texts({ 19045, 19046, 19047 }); }
std::vector<std::string> Number2String::CAREER_NAME() { return Texts({ 19048, 19049, 19050 }); }

std::string Number2String::EquipType(int32_t type)
{
    static constexpr std::array<int32_t, 6> ids { 368, 372, 369, 370, 373, 371 }; // the texts of the types from 1
    return type >= 1 && type <= 6 ? Language::DebugGet(ids[size_t(type - 1)]) : "";
}

std::string Number2String::EquipEvoType(int32_t type) { return type == 0 ? Language::Get(368) : type == 1 ? Language::DebugGet(421) : ""; }
