#include "ui/framework/cells/commoncell.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/notices.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/social/rows.h"
#include "data/social/titleport.h"
#include "game/func.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"

#include <fmt/format.h>

DESCRIBE(CommonCell, icon, heroQuality, markPiece, markSoul, mark, imgVip, back, border, chosen, txtNum, txtLv, txtPhase)
DESCRIBE(CommonCellContainer)
DESCRIBE(DataCell)

namespace {

/// Limits a quality to the seven known ones.
int32_t Quality(int32_t quality) { return std::clamp(quality, 0, 6); }
theme::Color ColorOf(int32_t quality) { return theme::Color::Read(fmt::format("q{}", Quality(quality))); }

/// Returns the quality for the mark on a hero's cell, or -1 for none. The main role has no such mark.
int32_t HeroQuality(const CommonCellData& data)
{
    if (!data.award.starts_with("p_") && !data.fragmentRole)
        return -1;
    if (data.originData.Is<User_pet>()) {
        const auto hero = data.originData.Record<User_pet>();
        return hero->IsRole() ? -1 : hero->BasePet()->quality;
    }
    const auto row = data.originData.Is<Base_pet>() ? data.originData.Record<Base_pet>() : nullptr;
    return row && row->lead == 0 ? row->quality : -1;
}

}

Ref<CommonCell> CommonCell::Create(Component& parent)
{
    const auto cell = templates.Make<CommonCell>("CommonCell", parent);
    cell->w = cell->h = layout::Size();
    return cell;
}

Ref<CommonCell> CommonCell::Create(Component& parent, Ptr<CommonCellData> data)
{
    const auto cell = Create(parent);
    cell->Data(std::move(data));
    return cell;
}

Ref<CommonCell> CommonCell::Create(Component& parent, Any data) { return Create(parent, New<CommonCellData>(std::move(data))); }

void CommonCell::OnCreate() { out.Add(*this, &CommonCell::OnExit); }

void CommonCell::Data(Ptr<CommonCellData> value)
{
    data = std::move(value);
    UpdateUI();
}

void CommonCell::Show(const Any& given)
{
    chosen->Shown(isChosen);
    const auto ready = given.Record<CommonCellData>();
    Data(ready || !given ? ready : New<CommonCellData>(given));
}

void CommonCell::UpdateUI()
{
    if (!data)
        return setNormal();
    ShowFrame();
    ShowIcon();
    ShowTexts();
    ShowMarks();
}

void CommonCell::setNormal()
{
    back->frame = hasBorder_ ? "empty" : "";
    for (const Ref<Widget>& part : { border, Ref<Widget>(icon), Ref<Widget>(heroQuality), Ref<Widget>(markPiece), Ref<Widget>(markSoul),
             Ref<Widget>(mark), Ref<Widget>(imgVip), Ref<Widget>(txtNum), Ref<Widget>(txtLv), Ref<Widget>(txtPhase) })
        part->Shown(false);
}

void CommonCell::ShowFrame()
{
    back->Shown(hasBack_);
    back->frame = "slotplain";
    border->Shown(hasBorder_);
    border->frame = data->phase > 0 && !data->fragment ? "slotedgeranked" : "slotedge";
    back->tint = border->tint = ColorOf(data->isPetStar ? 0 : data->quality); // the pictures of star pieces already show their quality
}

/// Loads the picture of the present data. If another one is still loading, it isn't shown any more.
void CommonCell::ShowIcon()
{
    icon->tint = theme::Mix(ColorOf(data->quality), {}, .25f);
    icon->Shown(!data->urlPic.empty() && !data->urlPicBundle.empty());
    icon->src.clear(); // shows no picture until the new one is loaded
    if (icon->object->Active())
        AssetBundleTrack::GetSetImageSprite(icon, data->urlPicBundle, data->urlPic);
}

void CommonCell::ShowTexts()
{
    txtNum->Shown(data->num > 0 && !data->hideNum);
    txtNum->text = Func::NumAddUintComm(data->num);
    txtLv->Shown(data->lv > 0 && !data->hideLv);
    txtLv->text = std::to_string(data->lv);
    txtPhase->Shown(data->phase > 0);
    txtPhase->text = fmt::format("+{}", data->phase);
}

void CommonCell::NumText(const std::string& text)
{
    txtNum->Shown(true);
    txtNum->text = text;
}

void CommonCell::ShowMarks()
{
    const int32_t quality = data->isWuhun ? -1 : HeroQuality(*data);
    heroQuality->Shown(quality >= 0 && !data->isHideStar);
    heroQuality->tint = ColorOf(quality);
    markPiece->Shown(data->fragment);
    markSoul->Shown(data->isWuhun);
    mark->Shown(data->isPetStar);
    constexpr float turns[] { -135, -90, -45, 45, 90, 135 }; // the direction depends on the position of the piece
    mark->turn = turns[std::clamp(data->pos, 1, 6) - 1];
    mark->tint = ColorOf(data->quality);
    ShowVip();
}

/// Shows the title that belongs to the player's VIP level on the portrait. Levels up to 3 show none.
void CommonCell::ShowVip()
{
    constexpr int32_t ofVip = 1002; // the genre of titles for VIP levels
    const auto title = data->vip > 3
        ? DataPort::title->GetBaseTitle.First([&](const Base_title& each) { return each.genre == ofVip && each.condition == data->vip; })
        : nullptr;
    imgVip->Shown(bool(title));
    if (title)
        AssetBundleTrack::GetSetImageSprite(imgVip, "icon/title", title->urlPic);
}

// ---- Appearance ----

void CommonCell::setGrey(bool isGrey, bool isBorderGrey, bool direct)
{
    if (std::exchange(isGrey_, isGrey) == isGrey && !direct)
        return;
    Func::SetGrey(object, isGrey && isBorderGrey);
    for (Widget* part : Kids())
        if (part != border.Get() && part != chosen.Get())
            part->grey = isGrey;
    icon->alpha = isGrey ? 0.5f : 1;
}

void CommonCell::SetBoarder(bool isShown)
{
    if (std::exchange(hasBorder_, isShown) != isShown)
        UpdateUI();
}

void CommonCell::setDefaultBg(bool isDefault)
{
    hasBack_ = isDefault;
    back->Shown(isDefault);
}

void CommonCell::Clear()
{
    setGrey(/*isGrey=*/false);
    hasBorder_ = hasBack_ = true;
    Enabled(true);
    onPointerClick = onPointerDown = onPointerUp = nullptr;
    UpdateUI();
}

// ---- Touches ----

void CommonCell::OnDown(const Touch&)
{
    if (onPointerDown)
        onPointerDown(*this);
}

void CommonCell::OnUp(const Touch&)
{
    if (onPointerUp)
        onPointerUp(*this);
}

void CommonCell::OnExit()
{
    if (onPointerExit)
        onPointerExit(*this);
}

/// Opens the tip for the cell's content, unless the screen or the list handles clicks.
void CommonCell::OnClick(const Touch&)
{
    world.Get<audio::Mixer>().Play("Click2");
    if (onPointerClick)
        return onPointerClick(*this);
    const auto* list = dynamic_cast<const List*>(Parent().Get());
    const bool isOurs = !onPointerDown && !onPointerUp && !click && !(list && list->pick);
    if (isOurs && data)
        OpenTip();
}

void CommonCell::OpenTip()
{
    if (data->fragmentRole)
        above::notices->ShowThing(fmt::format("pf_{}:0", data->baseId));
    else if (data->isWuhun)
        above::notices->ShowThing(fmt::format("wh_{}:0", data->baseId));
    else
        above::notices->ShowThing(data->originData);
}

// ---- Containers for one cell ----

void CommonCellContainer::SetContent(Ptr<CommonCellData> value)
{
    if (!commonCell_)
        commonCell_ = CommonCell::Create(*this);
    commonCell_->Data(std::move(value));
}

void DataCell::SetData(Ptr<CommonCellData> value, bool isClick)
{
    SetContent(std::move(value));
    commonCell()->onPointerClick = isClick ? std::function<void(Ref<CommonCell>)>() : [](Ref<CommonCell>) { };
}
