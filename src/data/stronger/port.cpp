/*
 * Measures how strong the player is in one aspect, reads the value recommended for a level, and
 * turns the ratio of the two into a grade. Names are first converted to a GuideStrengthenType,
 * which selects both the calculation in GetPower and the column in base_guide_grade. Each power
 * must therefore be on the same scale as its column: a sum is compared with a sum and an average
 * with an average. Powers are computed anew at each call, while the names of the grades are
 * cached.
 */
#include "data/stronger/port.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/equipment/records.h"
#include "data/gems-items/runeport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/maids/port.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/records.h"
#include "data/texts/language.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

static const bool registered = DataPort::guideStrengthen.Register();

namespace {

/// The names of the GuideStrengthenType values in their order, each with the column that contains its recommended value.
constexpr struct {
    std::string_view name;
    // Null for `strengthen`, whose recommended value is a plain number in its row;
    // GetRecommendGradePower returns before it would use this pointer.
    std::string Base_guide_grade::* column;
} aspects[] = {
    { "strengthen", nullptr },
    { "roleStarUpgrade", &Base_guide_grade::roleStarUpgrade },
    { "equipStrengthen", &Base_guide_grade::equipStrengthen },
    { "equipRefine", &Base_guide_grade::equipRefine },
    { "roleSkill", &Base_guide_grade::roleSkill },
    { "heroLevelUpgrade", &Base_guide_grade::heroLevelUpgrade },
    { "heroRune", &Base_guide_grade::heroRune },
    { "heroStarUpgrade", &Base_guide_grade::heroStarUpgrade },
    { "heroSkill", &Base_guide_grade::heroSkill },
    { "roleGem", &Base_guide_grade::roleGem },
    { "heroGem", &Base_guide_grade::heroGem },
    { "ride", &Base_guide_grade::ride },
    { "maid", &Base_guide_grade::maid },
};

using Heroes = PetPort::Heroes;

/// Returns the heroes that the player has summoned, without the main role.
Heroes Summoned()
{
    return Where(DataPort::pet->GetAllUserPet(), [](const User_pet& hero) { return hero.lv > 0 && !hero.IsRole(); });
}

/// Returns the hero's stage of growth, beginning with 1.
int32_t Grow(const User_pet& hero) { return hero.BGrow() ? hero.BGrow()->grow + 1 : 1; }

template <class List, class Value>
float Sum(const List& list, Value value)
{
    // A whole number, so the fraction of each addend is dropped at once: 1.9 and 2.9 give 3, not
    // 4.
    int64_t sum = 0;
    for (const auto& each : list)
        sum += value(*each);
    return static_cast<float>(sum);
}

/// Returns the fight power from one part of the attributes of the main role's equipment, such as its gems.
template <class Part>
float EquipPower(Part part)
{
    Property sum;
    const auto role = DataPort::pet->GetRoleMain();
    for (const auto& equip : role ? role->Equips() : std::vector<Ptr<User_equip>>())
        sum += part(*equip);
    // The attributes are added up before they are converted, so rounding down happens once for the
    // whole equipment and not once per piece.
    return std::trunc(sum.FightPowerNonPerson());
}

float RidePower()
{
    Property sum;
    for (const auto& ride : DataPort::ride->GetUserRides(/*includeSpecial=*/false))
        sum += ride->Property();
    return std::trunc(sum.FightPower());
}

float MaidPower()
{
    const auto [role, heroes] = DataPort::maid->GetMaidProperty(DataPort::maid->getAllUserMaids(), /*isPlayer=*/true);
    // Both parts are cut to whole numbers before the doubling: 100.7 and 50.9 give 100 + 2 * 50 =
    // 200.
    return std::trunc(role.FightPower()) + 2 * std::trunc(heroes.FightPower());
}

/// Returns the sum of the levels of a hero's skills.
int32_t SkillLevels(const User_pet& hero)
{
    int32_t sum = 0;
    // A negative level counts as 0, so that it can't reduce the sum.
    for (const auto& skill : hero.Skills())
        sum += std::max(skill->lv, 0);
    return sum;
}

}

GuideStrengthenType Port_guideStrengthen::TypeOf(std::string_view name)
{
    const auto found = std::ranges::find(aspects, name, [](const auto& aspect) { return aspect.name; });
    if (found == std::end(aspects))
        throw std::invalid_argument(fmt::format("there is no way of growing called '{}'", name));
    // The position in `aspects` is the value of the enumeration: "equipRefine" is at index 3 and
    // so becomes 3. A new way must be inserted at the same place in both.
    return static_cast<GuideStrengthenType>(found - aspects);
}

float Port_guideStrengthen::GetPower(GuideStrengthenType type)
{
    using enum GuideStrengthenType;
    const auto role = DataPort::pet->GetRoleMain();
    const Heroes heroes = Summoned();
    const auto count = static_cast<float>(heroes.size());
    switch (type) {
    case strengthen:
        return Sum(DataPort::pet->GetUserPetsInPosition(FormationType::NORMAL), [](const User_pet& hero) { return hero.FightPower(); });
    case roleStarUpgrade: return role ? static_cast<float>(Grow(*role)) : 0;
    case equipStrengthen: return EquipPower([](const User_equip& equip) { return equip.BaseProperty(); });
    // All that the equipment adds except its gems, which are judged separately as `roleGem`.
    case equipRefine: return EquipPower([](const User_equip& equip) { return equip.Property() - equip.GemProperty(); });
    // Skill levels 5, 4 and 3 give 12 - 3 = 9. The result can be negative, which GetGrade clamps
    // to a ratio of 0.
    case roleSkill: return role ? static_cast<float>(SkillLevels(*role) - 3) : 0;
    // An average that keeps its fraction: levels 10 and 15 give 12.5. Without summoned heroes this
    // is 0 / 0, a NaN, which GetGrade turns into grade 0.
    case heroLevelUpgrade: return Sum(heroes, [](const User_pet& hero) { return hero.lv; }) / count;
    case heroRune:
        return Sum(heroes, [](const User_pet& hero) { return values::ToWhole(DataPort::rune->RuneProperty(hero).FightPower()); }) / count;
    // A total and not an average; GetRecommendGradePower multiplies its value by the number of
    // heroes to match.
    case heroStarUpgrade: return Sum(heroes, Grow);
    case heroSkill: return heroes.empty() ? 0 : std::trunc(Sum(heroes, SkillLevels) / count);
    case roleGem: return EquipPower([](const User_equip& equip) { return equip.GemProperty(); });
    case heroGem: return 0;
    case ride: return RidePower();
    case maid: return MaidPower();
    }
    // Reached only with a number that isn't a value of the enumeration.
    return 0;
}

float Port_guideStrengthen::GetRecommendGradePower(std::string_view type) { return GetRecommendGradePower(type, DataPort::user->Lv()); }

float Port_guideStrengthen::GetRecommendGradePower(GuideStrengthenType type, int32_t lv)
{
    // The level must match exactly; there is no fallback to the nearest row.
    const auto row = ListBaseGuideGrade.First([&](const Base_guide_grade& each) { return each.lv == lv; });
    if (!row)
        return 0;
    if (type == GuideStrengthenType::strengthen)
        return static_cast<float>(row->strengthen);
    float value = 0;
    // The column contains JSON text with the number under "data". `value` is assigned only after
    // everything has been parsed, so a failed reading leaves it at 0.
    Guard(this, "reading base_guide_grade",
        [&] { value = static_cast<float>(values::ParsedInt(json::parse((*row).*aspects[static_cast<size_t>(type)].column).at("data"))); });
    // The table gives the stage for one hero. With a value of 3 and four summoned heroes, 12 is
    // recommended, which stages 2, 3, 3 and 4 just reach.
    return type == GuideStrengthenType::heroStarUpgrade ? value * static_cast<float>(Summoned().size()) : value;
}

int32_t Port_guideStrengthen::GetGrade(GuideStrengthenType type, int32_t lv)
{
    return GetGrade(type, GetPower(type), GetRecommendGradePower(type, lv));
}

int32_t Port_guideStrengthen::GetGrade(GuideStrengthenType type, float power, float recommonedPower)
{
    const float ratio = power / recommonedPower;
    // Must come before the clamp, which lets a NaN through. A positive power with a recommended
    // value of 0 is infinite instead; it is clamped to 100 and gets the top grade.
    if (std::isnan(ratio))
        return 0;
    // Rounded to two decimals first, because the progress bar shows the ratio so.
    const auto percent = std::lround(100 * values::ParseDouble(values::Fixed(std::clamp(ratio, 0.f, 100.f), 2)));
    // The limits apply to the rounded percentage: a ratio of 0.597 becomes 0.60, thus 60, and gets
    // grade 1 rather than 0.
    const int32_t grade = percent < 60 ? 0 : percent < 80 ? 1 : percent < 95 ? 2 : 3;
    // The comparison adds 1 if it is true. At 110 percent the grade is already 3, so the whole
    // strength gets 4.
    return grade + (type == GuideStrengthenType::strengthen && percent >= 110);
}

const std::vector<std::string>& Port_guideStrengthen::GRADE_TEXT()
{
    // Reads the texts 18209 to 18212 at the first call and again after ClearGRADE_TEXT; otherwise
    // the list is already full and the loop is skipped.
    for (int32_t text = 18209; _grade_text.size() < 4; ++text)
        _grade_text.push_back(M::Language::DebugGet(text));
    return _grade_text;
}
