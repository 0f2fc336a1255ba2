#pragma once

#include "data/base/fwdrows.h"
#include "data/base/row.h"
#include "data/fights/property.h"

#include <map>

/// One hero, with the attributes at level 1 and their growth. Nothing reads `viewDis` and `focusDis`: how far fighters see stands in
/// battle/ai/content/trees.txt.
struct Base_pet {
    int32_t id = 0;
    std::string name;
    int32_t lead = 0, career = 0, heroType = 0, nation = 0, sex = 0, quality = 0, grow = 0;
    float hp = 0, energy = 0, pAtk = 0, mAtk = 0, pDef = 0, mDef = 0, pArP = 0, mArP = 0, crit = 0, tenacity = 0;
    float hpAdvanceRate = 0, pAtkUp = 0, mAtkUp = 0, pDefUp = 0, mDefUp = 0, pArPUp = 0, mArPUp = 0, critUp = 0;
    float tenacityUp = 0, hitRecover = 0, mov = 0, WalkForwardSpeed = 0, RunForwardSpeed = 0, RunToDashTime = 0;
    float DashForwardSpeed = 0, RotateSpeed = 0;
    int32_t ai = 0;
    std::string summon;
    int32_t need = 0;
    std::string info, urlSwf, urlPic;
    float drawnRatio = 0;
    std::string source, sourceJump;
    int32_t sortId = 0, isShow = 0;
    std::string fettersid, restraintid;
    int32_t issuit = 0, callpet = 0;
    std::string info_trait;
    int32_t info_career = 0;
    std::string info_weapon;
    int32_t fuse = 0;
    std::string name_lang_hant, name_lang_en, name_lang_jp, name_lang_kr, name_lang_hans, info_lang_hant;
    std::string info_lang_en, info_lang_jp, info_lang_kr, info_lang_hans, source_lang_hant, source_lang_en;
    std::string source_lang_jp, source_lang_kr, source_lang_hans, runeChane, skillProperty, skillAoyiProperty;
    std::string skillAwakeProperty;
    int32_t upgrade = 0;
    float viewDis = 0, focusDis = 0;
    int32_t status = 0, card = 0, type = 0, sourceNum = 0;
    std::string radar, price, burstneed, burstrequire;
    int32_t bursttime = 0, aoyi = 0;
    std::string resource, twosuit, foursuit, sixsuit, twosuit_info, foursuit_info, sixsuit_info;
    int32_t sharetype = 0;
    std::string tacticsSkill, aoyifrom;

    /// Returns whether this is a main role, which stands for the player, and not one of the collected heroes.
    bool IsRole() const { return lead == 1; }
    /// Returns the name in lines for a vertical sign.
    const std::string& nameVertical() const;
    /// The ids of the heroes that this one summons, and the names of their models.
    const std::vector<int32_t>& summonIds() const;
    const std::vector<std::string>& summonNames() const;

    using SkillsOfCareers = std::map<int32_t, std::vector<Ptr<Base_skill>>>;
    /// Skills for each career, which is the key: normal ones, ultimate ones ("aoyi") and awakened ones.
    const SkillsOfCareers& ListSkillProperty() const;
    const SkillsOfCareers& ListSkills() const { return ListSkillProperty(); }
    const SkillsOfCareers& ListSkillAoyiProperty() const;
    const SkillsOfCareers& ListSkillAwakeProperty() const;
    /// Return the skills for a career, or an empty list if the hero has none.
    std::vector<Ptr<Base_skill>> GetListSkills(int32_t career) const;
    std::vector<Ptr<Base_skill>> GetListAoyi(int32_t career) const;
    /// Returns the heroes from whom the main role can learn an ultimate skill. The key is the career. Disabled heroes are left out.
    const std::map<int32_t, std::vector<Ptr<Base_pet>>>& ListAoyiFrom() const;
    /// Returns the tactics from which the main role can choose.
    const std::vector<Ptr<Base_skill_tactics>>& TSkills() const;

    /// Parses a text such as "1:101,102|2:201": skills 101 and 102 for career 1, and 201 for career 2. Skills without a career belong to
    /// career 1.
    static SkillsOfCareers GetListAttack(std::string_view data);
    /// Parses a list of heroes in the same form, but here each entry must name its career.
    static std::map<int32_t, std::vector<Ptr<Base_pet>>> GetListAoyiFrom(std::string_view data);

private:
    Kept<std::string> nameVertical_;
    Kept<std::vector<int32_t>> summonIds_;
    Kept<std::vector<std::string>> summonNames_;
    Kept<SkillsOfCareers> skills_, aoyi_, awake_;
    Kept<std::map<int32_t, std::vector<Ptr<Base_pet>>>> aoyiFrom_;
    Kept<std::vector<Ptr<Base_skill_tactics>>> tactics_;
};

/// What a hero star item of one quality is worth, and how far it can be refined.
struct Base_pet_basis {
    int32_t id = 0, quality = 0, decomposition = 0, max_lv = 0;
};

/// The materials that a hero's card costs, and the levels that it requires. The game doesn't use this table.
struct Base_pet_expend {
    int32_t id = 0, card = 0, crystalProperty = 0;
    std::string material;
    int32_t type = 0, num = 0, needLv = 0, needLvD = 0, needStar = 0, limitLv = 0;
};

/// One refinement level of hero star equipment.
struct Base_pet_refine {
    int32_t id = 0, refine_lv = 0, success_rate = 0, add_success_rate = 0, sid_num = 0, fixed_stone = 0;
    double lucky_stone = 0;
    int32_t gold_num = 0, soul_num = 0, add_decomposition = 0;
};

/// The name and description of one skill of a hero, shown by the hero's skill list.
struct Base_pet_skill {
    std::string id, name, info;
};

/// One hero star item, an equipment piece bound to a hero and a slot.
struct Base_pet_star_item {
    int32_t id = 0;
    std::string name;
    int32_t pos = 0, quality = 0, pid = 0;
    std::string property, propertyUp, info;

    /// Returns the attributes at a refinement level. Levels below 0 count as 0.
    std::string PropertyBuyLv(int32_t lv) const;
    std::string PropertyBase() const { return PropertyBuyLv(0); }
    /// Returns the hero to whom the item belongs, or null if that hero is disabled.
    const Ptr<Base_pet>& basePet() const;

private:
    Kept<std::vector<std::string>> levels_;
    Kept<Ptr<Base_pet>> pet_;
};

/// A growth step of a hero, with the materials that it costs. The hero needs the level `pet_lv` for it. Nothing reads `lvLimit` and
/// `advanceRate`.
struct Base_grow {
    int32_t id = 0, grow = 0, pet_lv = 0, star = 0, star_type = 0, phase = 0, lvLimit = 0;
    std::string material;
    float growUp = 0, advanceRate = 0;
    std::string rank, addExp;

    /// Returns the materials that the step costs, one entry for each quality of heroes, beginning with quality 1.
    const std::vector<std::string>& Material() const;

private:
    Kept<std::vector<std::string>> material_;
};

/// The price of one fusion in the hero fusion furnace for heroes of one quality.
struct Base_fuse {
    int32_t quality = 0, two = 0, three = 0, sixran = 0, four = 0, sixapo = 0;
};

/// The damage multipliers of one hero type against other hero types.
struct Base_herotype {
    int32_t id = 0, type = 0;
    /// The types against which this one does more damage, and those against which it does less, with the factors.
    std::string upType, upValue, downType, downValue, info;

    const std::vector<int32_t>& UpTypes() const;
    const std::vector<int32_t>& DownTypes() const;
    const std::vector<float>& UpValues() const;
    const std::vector<float>& DownValues() const;
    /// Return -1 if the type is not in the list.
    int32_t GetUpTypeIndex(int32_t _type) const;
    int32_t GetDownTypeIndex(int32_t _type) const;
    /// Returns the factor for damage that this hero type does to the given one; 1 if neither is stronger.
    float GetValue(int32_t _type) const;

private:
    Kept<std::vector<int32_t>> upTypes_, downTypes_;
    Kept<std::vector<float>> upValues_, downValues_;
};

/// The player level at which a formation position opens.
struct Base_formation_open {
    int32_t position = 0, openlv = 0;
};

/// The name and the picture for a range of a hero's proficiency levels, such as "1,9".
struct Base_proficiency {
    int32_t id = 0;
    std::string lv, name, url_pic;
};

/// The fight power that the player needs for a fight level, and the award for reaching it.
struct Base_power_award {
    int32_t lv = 0, fight = 0;
    std::string award;
};

/// A bond between certain heroes, which adds attributes to each of them.
struct Base_fetters {
    int32_t id = 0;
    std::string name, prop, prop_up, lv_up, hero, info, title;
    int32_t type1 = 0, type2 = 0, role = 0;
};

/// A rule by which a hero is stronger against certain other heroes.
struct Base_fetters_restraint {
    int32_t id = 0;
    std::string name;
    int32_t type = 0, type2 = 0;
    std::string prop, pid, info;
};

/// One career of the main role.
struct Base_career {
    int32_t id = 0;
    std::string name;
    int32_t sort = 0;
    std::string weapon, info;
    int32_t star = 0, isShow = 0;
    std::string gift;

    /// Returns all careers in the order in which lists show them.
    static const std::vector<Ptr<Base_career>>& ListBase();
    static Ptr<Base_career> getBaseBuyID(int32_t id);
    /// Returns an empty text for an unknown career.
    static std::string GetName(int32_t id);
};

/// A card and the hero that it shows. The game doesn't use this table.
struct Base_cardShow {
    int32_t id = 0, pid = 0;
};

/// A level of the hero spirit, with the attributes that it adds and the heroes that it unlocks.
struct Base_reiki {
    int32_t id = 0, lv = 0, exp = 0;
    std::string prop, cost;
    int32_t addExp = 0;
    std::string unlock;

    /// Return what one feeding costs.
    int32_t CostReiki() const { return AmountOf(cost, 0); }
    int32_t CostGold() const { return AmountOf(cost, 1); }
    /// Returns the attributes that the level adds, or null.
    const Ptr<Property>& GetProperty() const;

    /// Returns the amount in one entry of a text such as "reiki:30,gold:5000".
    static int32_t AmountOf(std::string_view costs, size_t index);

private:
    Kept<Ptr<Property>> property_;
};

/// One setting of the revive feature, a parameter text and a number. Nothing reads them: what a return to a fight costs is in Base_relive.
struct Base_revive {
    int32_t id = 0;
    std::string param;
    int32_t instr = 0;

    std::vector<std::string> paramArr() const;

    static constexpr int32_t SALE = 1, QUALITY = 2, EXP = 3, SALE_RATIO = 4, OPEN_HEROLV = 5;
};
