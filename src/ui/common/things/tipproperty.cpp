/*
 * Drives a sliding panel of attributes, a panel with the outcome of composing gems, and a window
 * that asks for confirmation before gems are used. The sliding panel rebuilds its rows whenever
 * its data is applied, while its position is moved frame by frame on its own. The other two only
 * fill their widgets from the data they are given, and the confirmation runs the caller's callback
 * before it hides.
 */
#include "ui/common/things/tipproperty.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/baseidset.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/rows.h"
#include "data/texts/language.h"
#include "platform/ui/list.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <fmt/format.h>

DESCRIBE(TipProperty, isPlay, target, direction, rows, mainNon)
DESCRIBE(TipStoneComposeGetController, obj_succeed, obj_fail, img_get, txt_succeed, txt_fail, OnClickBtnClose)
DESCRIBE(TipStoneConfirmController, tableView, OnClickConfirm, OnClickClose)

namespace {

enum Text : int32_t { DustBack = 3014, Risen = 3015, Made = 3016 };

constexpr float slide = 1200; // points per second

/// The attributes that titles and sets increase.
constexpr std::pair<PropertyField, float Property::*> shownFields[] { { PropertyField::Hp, &Property::hp },
    { PropertyField::PAtk, &Property::pAtk }, { PropertyField::PDef, &Property::pDef }, { PropertyField::MAtk, &Property::mAtk } };

}

/// Lists the attributes with their values. An attribute that the panel doesn't know is replaced by health.
void TipProperty::UpdateUI()
{
    // The rows must go at once: the loop ends only when no kids are left, so a delayed removal
    // would keep it running forever.
    while (rows->Kids().size() > 0)
        rows->Kids().front()->object->Destroy(When::Now);
    // An empty list of fields falls back to the default four of TipPropertyVo.
    for (const PropertyField wanted : data->propertyfield.empty() ? TipPropertyVo().propertyfield : data->propertyfield) {
        const auto known = std::ranges::find(shownFields, wanted, [](const auto& each) { return each.first; });
        const auto& [field, value] = known == std::end(shownFields) ? shownFields[0] : *known;
        const auto line = templates.Make("TipPropertyRow", *rows);
        const auto texts = line->FindAll<Label>(Look::Everywhere);
        texts.at(0)->text = Property::GetFieldName(field) + ":";
        texts.at(1)->text = fmt::format("{:.0f}", data->propData.*value);
        if (data->animationPlay) {
            texts[1]->scale = glm::vec2(1.5f);
            world.tweens.To(*texts[1], &Widget::scale, glm::vec2(1), 0.4).With(Ease::BackOut);
        }
    }
}

/// Slides the panel up or down until it reaches its highest or lowest position.
void TipProperty::OnFrame()
{
    // With isPlay false the panel stays where it is, whatever setDirection was given.
    if (!isPlay || direction == 0)
        return;
    // `height` counts upwards while shift.y counts downwards, hence the changed signs. Sliding
    // down from 0 with frames of 0.1 s gives -120, then -240. The third frame would give -360,
    // which is past the default lowest position of -255, so shift.y becomes 255.
    const float height = -shift.y + float(direction) * slide * world.clock.Delta();
    // At the end of the way, exchange sets the direction to 0, which stops the slide, and its old
    // value picks the end to rest at exactly.
    if (direction < 0 ? height <= target[0] : height >= target[1])
        shift.y = -target[std::exchange(direction, 0) < 0 ? 0 : 1];
    else
        shift.y = -height;
}

void TipProperty::SetVisible(bool isVisible)
{
    rows->Shown(isVisible);
    mainNon->Shown(!isVisible);
}

void TipStoneComposeGetController::SetData(const EquipStoneComposeAnimationVo& outcome)
{
    // Any other result leaves the panel as it was, shown or hidden.
    if (outcome.result != 0 && outcome.result != 1)
        return;
    const bool isDone = outcome.result == 1;
    Shown(true);
    obj_succeed->Shown(isDone);
    obj_fail->Shown(!isDone);
    const bool isRisen = outcome.isEquipGem || outcome.isPetGem;
    if (isDone && outcome.GetGem) {
        AssetBundleTrack::GetSetImageSprite(img_get, "icon/gem", outcome.GetGem->urlPic);
        txt_succeed->text = isRisen ? M::Language::DebugGet(Risen) : M::Language::DebugGet(Made, { outcome.GetGem->name });
    }
    // The colon belongs to the prefix, so that an id that merely begins with the same digits does
    // not match. If the id were 12, "i_12:30" would give "30", and "i_123:30" would be passed
    // over.
    const std::string dust = fmt::format("i_{}:", BaseIDSet::ITEM_STONE_DUST);
    for (const std::string& award : values::Split(outcome.award))
        if (award.starts_with(dust))
            txt_fail->text = isRisen ? M::Language::DebugGet("gems/raisefailed", { award.substr(dust.size()) })
                                     : M::Language::DebugGet(DustBack, { award.substr(dust.size()) });
}

void TipStoneConfirmController::UpdateUI() { tableView->Rows(data->gemData); }

void TipStoneConfirmController::OnClickConfirm()
{
    if (!IsTipStanding(object->name))
        return; // another finger has already closed it
    if (data && data->OnConfirm)
        data->OnConfirm();
    OnClickClose();
}

void TipStoneConfirmController::OnClickClose() { UIViewSwitcher::SetState(object->name, ViewState::Hide); }
