#pragma once

#include "platform/stage/showcase.h"
#include "platform/ui/lights.h"
#include "platform/ui/widgets.h"

class CommonCell;
class CommonCellData;
class HeroModel;
class QualityImage;
class TipAwardNewCell;

/// The presentation of a drawn star part.
class DrawCardHeroEffect : public Row {
public:
    /// Shows a star part with its hero and effects. For other awards only the icon and the name are shown.
    void SetData(const Ptr<CommonCellData>& vo);

private:
    Ref<CommonCell> head;
    Ref<HeroModel> model;
    Ref<Label> txt_item_name, txt_property1, txt_suit, txtHero;
    Ref<Widget> obj_awake, obj_no_awake;
    Ref<QualityImage> img_quality;
};

/// The page for draws of equipment and of star parts, one or ten at a time, which cost tickets. Valuable cards are presented before the
/// next one is revealed.
class LotteryDrawCard : public Box {
public:
    enum DrawCardType : int32_t { Equip, Hero }; // Hero stands for star parts

    /// Opens the page on which the player chooses what to draw.
    void OnClickReturnMain();

private:
    void OnCreate() override;
    void OnDisable() override;
    void Open(const Ref<Widget>& page);
    void ShowCounts();
    void OnClickSelectType(int32_t type);
    void OnClickSelectNumber(int32_t index);
    void OnClickAgainChou() { OnClickSelectNumber(ChouCardNumber); }
    void OnClickReturnObj_two();
    void ShowAwardHandle();
    void OnDrawn(const json::object& reply);
    void OnRefused();
    Routine Reveal();
    Routine Present(Ptr<CommonCellData> card);
    void OnClickJumpPetStarShow() { isSkipped_ = true; }
    void DrawCardEnd();
    bool HasTokens(int32_t index) const;
    /// Returns the awards that the player gets in addition to the drawn cards. The `index` is 0 for a single draw and 1 for ten.
    std::string Extra(int32_t index) const;

    Ref<Widget> pageKind, pageNumber, pageAward, purseEquip, purseHero, load;
    Ref<Label> txt_equip_number, txt_hero_number, txt_explain_info, txtKind, txt_price_one, txt_price_ten, txt_tip1_number, txt_tip2_number;
    Ref<Image> imgKind, imgTokenOne, imgTokenTen;
    Ref<CommonCell> tip1Cell, tip2Cell;
    Ref<Grid> grid;
    Ref<Widget> btns, objShow, objIcon;
    Ref<Button> btn_again;
    Ref<Image> eff_img_icon;
    Ref<Label> eff_txt_icon;
    Ref<Rays> rays;
    Ref<Sparks> sparks;
    Ref<stage::Showcase> equipTrans;
    Ref<DrawCardHeroEffect> cardHeroEffect;
    std::vector<Ref<TipAwardNewCell>> cells;
    std::vector<std::string> covered_; // the drawn cards that haven't been revealed yet
    DrawCardType _DrawCardType = Equip;
    int32_t ChouCardNumber = 0; // the last draw; 0: one card, 1: ten cards
    bool isSkipped_ = false, isHurried_ = false; // whether the player has skipped the presentation of this card, or of all further ones
};
