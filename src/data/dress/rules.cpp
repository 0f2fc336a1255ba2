#include "data/dress/rules.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dress/dresstable.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/dress/wardrobe.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/marketport.h"
#include "data/shop/rows.h"
#include "data/texts/language.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace DressRules {

namespace {

/// Returns the first number of "spar:200,gold:5", or 0 for an empty text.
int32_t Number(std::string_view price)
{
    const std::string_view number = values::Entry(values::Entry(price, 0, ','), 1, ':');
    return number.empty() ? 0 : values::ParseInt(number);
}

}

int32_t Price(const Base_dress& row)
{
    const auto offer = row.shopId != 0 ? DataPort::exchange->GetBuyShopID(row.shopId) : nullptr;
    return offer ? offer->price : std::max(0, wardrobe::PriceOf(row));
}

int32_t Price(const Base_ride& row) { return Number(row.cost); }

bool IsForSale(const Base_dress& row) { return Price(row) > 0 && DressPort::IsDressCanBuy(row) && !DataPort::dress->IsOwnedForGood(row); }

// Percentages get the word "Base", since they raise only what a hero has by its level, its stars and equipment.
std::vector<std::string> LinesOf(const Base_dress& row)
{
    constexpr int32_t base = 1551; // the number of the text "Base "
    Property shares, amounts;
    shares.InitValueFromJson(row.property, "%", /*isUpRate=*/false, /*keepJson=*/true);
    amounts.InitValueFromJson(row.property, "", /*isUpRate=*/false, /*keepJson=*/true);
    std::vector<std::string> lines = shares.ToStringArray(" +", /*isPercent=*/true);
    for (std::string& line : lines)
        line = M::Language::DebugGet(base) + line;
    std::ranges::copy(amounts.ToStringArray(" +"), std::back_inserter(lines));
    return lines;
}

Ptr<Base_dress> OfPart(const Look& look, int32_t part)
{
    return First(look, [&](const Base_dress& row) { return row.part == part; });
}

bool IsChanged(const Look& one, const Look& other)
{
    for (int32_t part = DressTable::Head; part <= DressTable::Weapon; ++part) {
        const auto a = OfPart(one, part), b = OfPart(other, part);
        if (bool(a) != bool(b) || (a && a->id != b->id))
            return true;
    }
    return false;
}

std::string ToSave(const Look& wanted, const Look& worn, bool isBuying)
{
    const auto hasExpired = [](const Base_dress& row) {
        const auto own = DataPort::dress->GetUserDressId(row.id);
        return own && wardrobe::HasEnded(*own);
    };
    std::vector<std::string> ids;
    for (const auto& row : wanted) {
        const bool isSent = !hasExpired(*row) && (DataPort::dress->IsContainDressId(row->id) || (isBuying && IsForSale(*row)));
        if (const auto sent = isSent ? row : OfPart(worn, row->part); sent && !hasExpired(*sent))
            ids.push_back(std::to_string(sent->id));
    }
    return values::Join(ids);
}

}
