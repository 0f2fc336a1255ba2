#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/missions/rows.h"

/// The ways in which the player can become stronger.
enum class GuideStrengthenType : int32_t {
    strengthen,
    roleStarUpgrade,
    equipStrengthen,
    equipRefine,
    roleSkill,
    heroLevelUpgrade,
    heroRune,
    heroStarUpgrade,
    heroSkill,
    roleGem,
    heroGem,
    ride,
    maid
};

/// Compares the player's strength with the recommended one for the level, and opens screens where the player can become stronger.
class Port_guideStrengthen : public Port {
public:
    /// Converts the name of a GuideStrengthenType. Throws if it is unknown.
    static GuideStrengthenType TypeOf(std::string_view name);

    float GetPower(std::string_view type) { return GetPower(TypeOf(type)); }
    /// Returns the number by which the player's progress in one of these ways is judged.
    float GetPower(GuideStrengthenType type);
    /// Returns the recommended power for one of these ways, at the player's level or at another one.
    float GetRecommendGradePower(std::string_view type);
    float GetRecommendGradePower(std::string_view type, int32_t lv) { return GetRecommendGradePower(TypeOf(type), lv); }
    float GetRecommendGradePower(GuideStrengthenType type, int32_t lv);
    /// Returns the grade of the player's progress in one of these ways, compared with what is recommended at a level.
    int32_t GetGrade(std::string_view type, int32_t lv) { return GetGrade(TypeOf(type), lv); }
    int32_t GetGrade(GuideStrengthenType type, int32_t lv);
    /// Returns a grade from 0 to 3 for the ratio of the two powers; for the player's whole strength also 4.
    static int32_t GetGrade(GuideStrengthenType type, float power, float recommonedPower);

    /// Opens the screen where the player can become stronger in this way. Throws if `node` names an unknown way.
    void WayToView(const Base_guide_node& node);

    /// Returns the names of the grades.
    const std::vector<std::string>& GRADE_TEXT();
    /// Clears the cached names of the grades.
    void ClearGRADE_TEXT() { _grade_text.clear(); }
    void Destroy() override { ListBaseGuideGrade.Clear(); }

    CachedTable<Base_guide_grade> ListBaseGuideGrade { "base_guide_grade" };

private:
    std::vector<std::string> _grade_text;
};
