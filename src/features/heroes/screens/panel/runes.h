#pragma once

#include "data/base/fwdrows.h"
#include "data/fights/property.h"
#include "data/heroes/port.h"
#include "ui/common/heroes/heropanelpage.h"

class AttributeRows;
class CommonCell;
class HeroModel;

/// A slot for a rune. The rune is set, or the player has one for it, or still has to get one.
class RunePropertyCell : public Box {
public:
    using State = PetPort::RuneSlot;

    /// Shows a rune that the hero needs for the next tier. `index` is its place among these runes.
    void Show(const Ptr<User_pet>& hero, int32_t index);
    State AddIndex() const { return addIndex; }
    /// Returns whether the hero's level is too low for the rune that the player has.
    bool IsLevelShort() const;

    Ptr<Base_rune> baseRune;
    int32_t needNum = 0;
    bool isWorn = false;
    Signal<int32_t> OnClickRune;

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { OnClickRune(index_); }

    Ref<CommonCell> commonCell;
    Ref<Image> addIcon; // shows whether the player can fill the empty slot, or get a rune for it
    Ref<Label> num;
    Ptr<User_pet> hero_;
    int32_t index_ = 0;
    State addIndex = State::Nothing;
};

/// The animation in which the runes of a tier fly together.
class HeroPetRuneAni : public Box {
public:
    /// Lets pictures of the runes fly from their places to the middle.
    void StarPlay(const std::vector<int32_t>& runes, const std::vector<Ref<RunePropertyCell>>& from);

private:
    std::vector<Ref<Image>> iconObjs;
};

/// The page with a hero's runes. When all six are set, they can be used up to raise the hero to the next tier.
class HeroRunePage : public HeroPanelPage {
private:
    void OnCreate() override;
    void UpdateUI() override;
    void OnRunesChanged();
    void OnClickCell(int32_t index);
    void OnClickWearRune();
    void OnClickRiseRune();
    void Wear(int32_t index);
    void Worn(const json::object& reply, const Ref<Widget>& pressed);
    void Risen(const json::object& reply);
    void ShowHeroUpSucceed();
    void OnDisable() override;
    void OnClickWearRuneComplete();
    bool CheckCanWear() const;

    std::vector<Ref<RunePropertyCell>> cells;
    Ref<Label> txtTier;
    Ref<AttributeRows> values;
    Ref<Widget> floating;
    Ref<Button> btnWearRune, btnRiseRune, btnRiseRuneComplete;
    Ref<HeroPetRuneAni> heroPetRuneAni;
    Property before_;
    bool hadUltimate_ = false; // whether the hero had its ultimate skill before the new tier
    std::vector<bool> worn_; // which slots were filled before the last request
    std::vector<int32_t> used_; // the runes that were used up for the new tier
};

/// The argument of the window that shows a hero's new tier.
struct HeroPetRuneUpData {
    Property pty; // the attributes before the new tier
    Ptr<User_pet> userPet;
    bool hasNewUltimate = false;
};

class HeroPetRuneUpSucceed : public UIViewController<HeroPetRuneUpData> {
private:
    void UpdateUI() override;
    void OnAfterHide() override;
    void OnDestroy() override;
    void SetAoYi();

    Ref<HeroModel> heroModel;
    Ref<Widget> aoyiObj;
    Ref<Image> imgSkill;
    Ref<Label> txtHero, txtSkillName;
    Ref<AttributeRows> values;
};
