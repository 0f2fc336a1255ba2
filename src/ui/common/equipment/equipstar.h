#pragma once

#include "ui/common/widgets/starimage.h"

struct Base_equip;

/// The stars of a kind of equipment: large ones for its form, small ones for its strength.
class EquipStar : public Column {
public:
    void SetImageShow(const Base_equip& data);

private:
    static void Draw(StarImageV2& stars, const std::string& text, const std::array<int32_t, 2>& shownOfAll);

    Ref<StarImageV2> objBig, objSmall;
};

/// Shows how many times a piece has evolved, as stars.
class EvoStar : public StarImageV2 {
public:
    int32_t Evo() const { return star; }
    void Evo(int32_t count);

    bool isTypeHide = true; // hides the outlines of the stars that are still missing
};
