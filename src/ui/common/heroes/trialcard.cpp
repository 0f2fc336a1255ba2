/*
 * Draws the cells of a list that mixes titles with hero cards. ShiLian_CardCell shows one of its
 * two parts and, for a hero, hands the record and its row to the card.
 */
#include "ui/common/heroes/trialcard.h"

#include "assets/packs/assetbundletrack.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"

#include <fmt/format.h>

DESCRIBE(ShiLianHeroCard, cardIcon, qualityImage, txtName)
DESCRIBE(ShiLian_CardCell, objTitle, objCont, card)

void ShiLianHeroCard::UpdateUI()
{
    // The player may have no record, or one at level 0; both get the plain frame and the colour
    // q0.
    const bool isSummoned = userPet && userPet->lv > 0;
    const auto grow = isSummoned ? userPet->BGrow() : nullptr;
    AssetBundleTrack::GetSetImageSprite(cardIcon, "icon/hero", basePet->urlPic);
    txtName->text = basePet->name;
    frame = isSummoned ? "slotranked" : "slot";
    tint = theme::Color::Read(fmt::format("q{}", grow ? grow->star_type : 0));
    // -1: the main character's quality isn't shown
    qualityImage->Quality(isSummoned && userPet->IsRole() ? -1 : basePet->quality);
}

void ShiLian_CardCell::UpdateUI()
{
    objTitle->Shown(data->isTitle);
    objCont->Shown(!data->isTitle);
    // A title needs no hero, so data->data is read only after this.
    if (data->isTitle)
        return;
    card->userPet = data->data;
    card->basePet = data->data->BasePet();
    if (!card->onClickCard)
        card->onClickCard = data->action;
    // Comes last, because it draws from the two pointers set above.
    card->UpdateUI();
}
