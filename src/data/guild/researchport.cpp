#include "data/guild/researchport.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/guild/personalrecords.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "platform/values/lists.h"

static const bool registered = DataPort::sciencePerson.Register();

Port_SciencePerson::Port_SciencePerson()
{
    if (DataPort::user)
        DataPort::user->OnValueChanged.Add(*this, &Port_SciencePerson::OnPlvChange);
}

Ptr<User_sciencePerson> Port_SciencePerson::UserSciencePerson()
{
    return userSciencePerson ? userSciencePerson : userSciencePerson = New<User_sciencePerson>();
}

void Port_SciencePerson::OnPlvChange(const Ptr<User>& user, const json::value& loaded)
{
    const json::object* row = loaded.if_object();
    if (!row || !row->contains("plv"))
        return;
    UserSciencePerson()->SetData(user->plv);
    own_ = {};
}

/// Returns the attributes that a level of research gives, as the table's text.
std::string Port_SciencePerson::TextOf(const User_sciencePersonData& level, int32_t addOrMul)
{
    const auto row = BaseSciencePersonLv.First([&](const Base_science_person_lv& each) { return each.lv == level.lv; });
    return row ? std::string(row->propertyData(level.sort, addOrMul)) : "";
}

Property Port_SciencePerson::Sum(const Levels& data, int32_t addOrMul, const std::function<int32_t(std::string_view target)>& times)
{
    Property sum;
    for (const auto& level : data) {
        const auto research = level->BaseData();
        const std::string text = research ? TextOf(*level, addOrMul) : "";
        if (text.empty())
            continue;
        Property one;
        one.InitValueFromJson(text, addOrMul != Addition ? "%" : "");
        for (int32_t i = times(research->target); i > 0; --i)
            sum += one;
    }
    sum.isUpRate = true;
    return sum;
}

Property Port_SciencePerson::GetProperty(const Levels& data, int32_t addOrMul, bool isPlayer)
{
    std::optional<Property>* kept = isPlayer && (addOrMul == Addition || addOrMul == Share) ? &own_[addOrMul] : nullptr;
    if (kept && *kept)
        return **kept;
    const Property sum = Sum(data, addOrMul, [](std::string_view target) { return values::EntryOfAll(target, 0, '#') == "0"; });
    if (kept)
        *kept = sum;
    return sum;
}

Property Port_SciencePerson::GetFightProperty(const Levels& data, int32_t fightType, int32_t addOrMul)
{
    // A target such as "1#...#3|7" applies to fights in modes 3 and 7. A mode that is named twice counts twice.
    return Sum(data, addOrMul, [fightType](std::string_view target) -> int32_t {
        if (values::EntryOfAll(target, 0, '#') != "1")
            return 0;
        return std::ranges::count(values::Numbers(values::EntryOfAll(target, 2, '#'), '|'), fightType);
    });
}

Ptr<User_sciencePersonData> Port_SciencePerson::GetUserSciencePerson(int32_t id, const Ptr<User_sciencePerson>& levels)
{
    return First((levels ? levels : UserSciencePerson())->ListUserPerson,
        [&](const User_sciencePersonData& level) { return level.BaseData() && level.BaseData()->id == id; });
}

void Port_SciencePerson::Destroy()
{
    BaseSciencePersonLv.Clear();
    BaseSciencePerson.Clear();
}
