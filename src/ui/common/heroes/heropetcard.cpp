/*
 * Fills a hero's card from its table row and the player's record, and handles taps on it. The
 * record decides between three states: summoned with a level above 0, ready to be summoned, or
 * grey because cards are missing. UpdateUI draws what they share and leaves the rest to
 * ShowSummoned. The static functions work without a card: Summon asks the server, and SourceJump
 * goes through the codes in the row's sourceJump until GoTo opens something.
 */
#include "ui/common/heroes/heropetcard.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/weaktip.h"
#include "data/activities/port.h"
#include "data/activities/sevenport.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/openshop.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "data/unlocks/openfunc.h"
#include "game/uiviewname.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/heroes/runecells.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/reddot.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(HeroPetCard, cardIcon, imgHeroType, qualityImage, starImage, txtName, txtLv, txtFight, getSource, callImg, objFightOut, runeCells,
    rnode, progress, hasRunes)
DESCRIBE(HeroPetCardInfo, img_petCard, img_quality, img_name)

using M::Language;

void HeroPetCard::Show(const Any& given)
{
    // Values of another type are ignored, and the card keeps what it showed.
    const auto card = given.Record<HeroPetCardSort>();
    if (!card)
        return;
    pos = card->pos;
    Show(card->basePet, card->userPet);
}

void HeroPetCard::Show(Ptr<Base_pet> row, Ptr<User_pet> hero)
{
    // The row must not be null, because UpdateUI reads it unchecked; the hero may be.
    basePet = std::move(row);
    userPet = std::move(hero);
    UpdateUI();
}

bool HeroPetCard::IsSummoned() const { return userPet && userPet->lv > 0; }
// A record at level 0 only holds collected cards. With need at 30, the hero can be called from 30
// cards on.
bool HeroPetCard::CanBeCalled() const { return userPet && userPet->lv == 0 && userPet->card >= basePet->need; }

const char* HeroPetCard::PictureOfType(int32_t heroType)
{
    constexpr const char* types[] { "ui/wave", "ui/flame", "ui/wind", "ui/lantern", "ui/moon" };
    // Types outside 1 to 5 get the nearest picture: 0 shows the wave and 9 the moon.
    return types[std::clamp(heroType, 1, 5) - 1];
}

void HeroPetCard::UpdateUI()
{
    AssetBundleTrack::GetSetImageSprite(cardIcon, "icon/hero", basePet->urlPic);
    imgHeroType->src = PictureOfType(basePet->heroType);
    txtName->text = basePet->name;
    const bool isSummoned = IsSummoned();
    frame = isSummoned ? "slotranked" : "slot";
    const auto grow = isSummoned ? userPet->BGrow() : nullptr;
    // Heroes that aren't summoned, or have no growth row, get the colour q0.
    tint = theme::Color::Read(fmt::format("q{}", grow ? grow->star_type : 0));
    qualityImage->Quality(userPet && userPet->IsRole() ? -1 : basePet->quality); // -1 shows no quality
    for (const Ref<Widget>& part : { Ref<Widget>(starImage), Ref<Widget>(txtLv), Ref<Widget>(txtFight) })
        part->Shown(isSummoned);
    runeCells->Shown(isSummoned && hasRunes);
    callImg->Shown(CanBeCalled());
    // "none" in the table means that there is no source to show.
    getSource->Shown(!isSummoned && !CanBeCalled() && basePet->source != "none");
    getSource->text = basePet->source;
    objFightOut->Shown(isSummoned && userPet->IsPlayer() && DataPort::pet->InFormationBuyPID(basePet->id, FormationType::NORMAL));
    SetGray(!isSummoned && !CanBeCalled());
    // The empty name leaves the card without a node of its own when it shows no hero or one for
    // which IsPlayer is false.
    rnode->SetNodeName(userPet && userPet->IsPlayer() ? fmt::format("root/hero/p_{}", basePet->id) : "");
    // Counts the cards for summoning. ShowSummoned replaces this with the cards for the next rise,
    // so it has to come later.
    ShowCount(userPet ? userPet->card : 0, basePet->need);
    if (isSummoned)
        ShowSummoned();
}

/// Shows the progress of a hero whom the player has: stars, level, power, runes, and the cards for the next stars.
void HeroPetCard::ShowSummoned()
{
    starImage->Grow(userPet->grow);
    txtLv->text = userPet->upgrade > 0 ? fmt::format("{} +{}", userPet->lv, userPet->upgrade) : std::to_string(userPet->lv);
    txtFight->text = std::to_string(userPet->FightPower());
    if (hasRunes)
        runeCells->Show(*userPet);
    const PetPort::RiseCost next = PetPort::CostOfRise(*userPet);
    // After the last rise need is 0, which ShowCount turns into a full bar with just the number of
    // cards.
    ShowCount(userPet->card, next.isLast ? 0 : next.cards);
}

// The cells are filled only for summoned heroes with hasRunes set. Otherwise they may still hold
// the slots of the hero shown before, so both are checked first.
bool HeroPetCard::CanEquipRuneIndex(int32_t type) const { return IsSummoned() && hasRunes && runeCells->Has(PetPort::RuneSlot(type)); }

void HeroPetCard::HideNews() { rnode->UpdateNew(false); } // hides the red dot

void HeroPetCard::ShowCount(int32_t has, int32_t need)
{
    // A need of 0 would divide by zero. Surplus cards don't overfill the bar: 45 of 30 gives a
    // value of 1, while the text says 45/30.
    progress->value = need > 0 ? std::min(float(has) / float(need), 1.f) : 1;
    progress->text = need > 0 ? fmt::format("{}/{}", has, need) : std::to_string(has);
}

void HeroPetCard::SetGray(bool isGrey)
{
    cardIcon->grey = imgHeroType->grey = isGrey;
    cardIcon->alpha = isGrey ? .55f : 1;
}

void HeroPetCardInfo::UpdateUI()
{
    AssetBundleTrack::GetSetImageSprite(img_petCard, "icon/hero", data->urlPic);
    img_quality->Quality(data->quality);
    img_name->text = data->name;
    tint = theme::Color::Read(fmt::format("q{}", data->quality));
}

// ---- Clicks ----

bool HeroPetCard::IsOutOfReach() const
{
    // The code in sourceJump for heroes that no screen here offers; GoTo opens nothing for it.
    constexpr int32_t elsewhere = 10;
    // Any record is enough to pass, even one at level 0.
    if (userPet || !CheckSource(*basePet, elsewhere))
        return false;
    TipPort::ViewSys(Language::DebugGet(197)); // "This hero can only be found elsewhere."
    return true;
}

void HeroPetCard::OnClickCard()
{
    // Told about the tap first, even if the tap has no further effect.
    WeakTip::onClickBtnNext(object, "HeroPetCell");
    // During a tutorial, taps on heroes that aren't summoned do nothing. The check comes first, so
    // the notice of IsOutOfReach doesn't appear then either.
    if ((TeachStepManage::IsTeach() && !IsSummoned()) || IsOutOfReach())
        return;
    world.Get<audio::Mixer>().Play("Click2");
    if (onClickCard)
        onClickCard(*this);
}

bool HeroPetCard::Summon(const Ptr<Base_pet>& hero)
{
    // The callback holds its own pointer to the hero, because the reply comes after this function
    // has returned.
    return DataPort::pet->CallPetToAPI(hero->id, [hero](const json::object&) {
        MainController::OpenUI(UIViewName::CARDCOLLECTIONEFF, { .data = New<CardCollectionEffVo>(CardCollectionEffVo { hero, 0, 1 }) });
    });
}

// Compares whole numbers, so code 1 isn't found in a 10.
bool HeroPetCard::CheckSource(const Base_pet& row, int32_t code) { return std::ranges::count(values::Numbers(row.sourceJump), code) > 0; }

namespace {

bool ListSources(const Base_pet& row)
{
    // Hero 1203 gives the key "pf_1203:0".
    TipPort::ViewGetWayTo(fmt::format("pf_{}:0", row.id));
    return true;
}

/// Opens the activities for new players, if the player's account is still new enough and they give heroes.
bool OpenNewcomers()
{
    constexpr int32_t ofHeroes = 18, puzzleTab = 10; // the activity whose puzzle brings a hero, and its place in the screen
    const auto& user = DataPort::user->data;
    // The last allowed day still counts: with newActivDays at 7, an account on day 7 passes and
    // one on day 8 doesn't.
    if (!user || user->CreateDay() > DataPort::activity->newActivDays || !DataPort::activity->baseActivList.Find(ofHeroes))
        return false;
    return MainController::OpenUI("Activity", { .data = puzzleTab });
}

bool OpenGuildShop()
{
    constexpr int32_t guildShop = 261;
    if (OpenFunc::IsOpen(guildShop))
        return MainController::OpenUI("Exchange", { .data = New<ExchangeOpenVO>(ExchangeOpenVO { "guild", /*typeCloseToMain=*/true }) });
    TipPort::ViewSys(Language::DebugGet(9)); // "Not open yet."
    // Returns false in spite of the notice, so SourceJump goes on to the next code.
    return false;
}

/// Opens the screen that this number in a hero's `sourceJump` stands for. Returns false if it doesn't open.
bool GoTo(int32_t code, const Base_pet& row)
{
    switch (code) {
    case 1: return MainController::OpenUI("FirstRecharge");
    case 2: return MainController::OpenUI("Activity", { .data = 3 }); // the sign-ins of the first week
    case 3: return MainController::OpenUI("ChouCard");
    case 4:
    case 5:
    case 6: return ListSources(row);
    case 7: return DataPort::seven->IsOpenActivityCrazy() && MainController::OpenUI("ActivityCrazy");
    case 8: return OpenNewcomers();
    case 9: return OpenGuildShop();
    // Unknown codes count as not opened, so the search continues.
    default: return false;
    }
}

}

bool HeroPetCard::SourceJump(const Base_pet& row)
{
    // Stops at the first code that opens something, so their order in the table is their priority.
    // With 8 and then 3, an account that is too old for the newcomers' activities gets "ChouCard".
    return std::ranges::any_of(values::Numbers(row.sourceJump), [&](int32_t code) { return GoTo(code, row); });
}
