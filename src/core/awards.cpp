#include "core/awards.h"

#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

/// Parses an entry `code_id_ex:count-career`, in which only the code is required.
Award ReadAward(std::string_view entry)
{
    const size_t colon = entry.find(':');
    const auto fields = values::SplitAll(entry.substr(0, colon), '_');
    Award award { .code = fields.at(0) };
    if (fields.size() > 1) {
        award.id = values::ParseInt(fields[1]);
        award.isCurrency = false;
    }
    if (fields.size() > 2)
        award.ex = fields[2];
    if (colon == entry.npos)
        return award;
    std::string_view count = entry.substr(colon + 1);
    if (const size_t dash = count.find('-', 1); dash != count.npos) {
        award.career = values::ParseInt(count.substr(dash + 1));
        count = count.substr(0, dash);
    }
    award.count = values::ParseInt(count);
    return award;
}

}

std::string Award::Head() const
{
    if (isCurrency)
        return code;
    return ex.empty() ? fmt::format("{}_{}", code, id) : fmt::format("{}_{}_{}", code, id, ex);
}

std::string Award::Write() const { return career ? fmt::format("{}:{}-{}", Head(), count, career) : fmt::format("{}:{}", Head(), count); }

std::vector<Award> ReadAwards(std::string_view text, std::string_view source)
{
    std::vector<Award> awards;
    for (const std::string& entry : values::Split(text)) {
        try {
            awards.push_back(ReadAward(entry));
        } catch (const std::exception& error) {
            throw std::invalid_argument(fmt::format("'{}' in {} is no award: {}", entry, source, error.what()));
        }
    }
    return awards;
}

std::string WriteAwards(const std::vector<Award>& awards)
{
    std::vector<std::string> entries;
    for (const Award& award : awards)
        entries.push_back(award.Write());
    return values::Join(entries);
}

int32_t AmountOf(std::string_view award)
{
    const size_t colon = award.find(':');
    return colon == award.npos ? 0 : values::ParseInt(award.substr(colon + 1));
}

std::string SumAwards(std::string_view text, std::string_view source)
{
    std::vector<Award> sum;
    for (const Award& award : ReadAwards(text, source)) {
        const auto same = std::ranges::find(sum, award.Head(), &Award::Head);
        if (same == sum.end())
            sum.push_back(award);
        else
            same->count = int32_t(std::min<int64_t>(int64_t(same->count) + award.count, std::numeric_limits<int32_t>::max()));
    }
    return WriteAwards(sum);
}
