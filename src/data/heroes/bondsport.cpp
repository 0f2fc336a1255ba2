/*
 * Stores the player's bond levels and turns them into attributes for heroes. A hero's table row
 * lists the ids of its bonds, the record holds their levels, and the sum takes in the bonds that
 * have both a row and a level above 0.
 */
#include "data/heroes/bondsport.h"

#include "data/base/loads.h"
#include "data/gems-items/records.h"
#include "data/heroes/records.h"

static const bool registered = DataPort::fetter.Register() && Loads("user_fetters", DataPort::fetter, &Port_Fetter::Load);

namespace {

// Bond ids count from 1, so bond 3 reads lv[2]. Id 0 and ids past the end of the list give 0.
int32_t LevelOf(const User_fetters& record, int32_t fid)
{
    const size_t place = static_cast<size_t>(fid) - 1;
    return fid > 0 && place < record.lv.size() ? values::ParseInt(record.lv[place]) : 0;
}

}

void Port_Fetter::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        Refresh(userFetters, row);
        onValueChanged(userFetters);
    });
    onValueChangedN();
}

int32_t Port_Fetter::GetUserFetterLv(int32_t fid) const { return userFetters ? LevelOf(*userFetters, fid) : 0; }

Property Port_Fetter::GetFetterProperty(const User_pet& hero, const User_fetters* record)
{
    Property sum;
    const auto row = hero.BasePet();
    if (!record || !row)
        return sum;
    for (const int32_t id : values::Numbers(row->fettersid)) {
        const auto fetter = ListFetters.Find(id);
        const int32_t lv = LevelOf(*record, id);
        if (fetter && lv > 0)
            sum += BonusOf(*fetter, lv);
    }
    return sum;
}

Property Port_Fetter::BonusOf(const Base_fetters& fetter, int32_t lv)
{
    Property base, growth;
    base.InitValueFromJson(fetter.prop);
    growth.InitValueFromJson(
        fetter.prop_up, "", /*isUpRate=*/true); // read as a rate record, since only then does the level multiply all attributes
    // A base of 100 with a growth of 20 gives 160 at level 3.
    return base + growth * static_cast<float>(lv);
}
