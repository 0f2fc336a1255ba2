/*
 * Shows an award box over a screen, and fills a card about a costume. TipPreviewLook keeps a
 * single box in a variable of this file: Show refills the box if it exists, and otherwise has
 * TipLoader make it and fills it afterwards. The back key and the close button of the box both end
 * in Hide, which destroys it.
 */
#include "ui/common/things/tippreviewlook.h"

#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/texts/language.h"
#include "platform/world.h"
#include "ui/common/dialogs/tiploader.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uicontroller.h"

/// Lets the back key close the box.
class PreviewCloser : public ClosesOnBack {
private:
    void OnBackKey() override { TipPreviewLook::Hide(); }
};

DESCRIBE(PreviewCloser)
DESCRIBE(RankingCompetitionTip, img_icon, obj_tip_one, obj_tip_two, txtName, list, OnClickPreview, OnClickClose)
DESCRIBE(TipDressInfo, cell, txt_name, txt_isEquiped, txt_info)

namespace {

// Null while there is no box, including the time in which one is still being loaded.
Ref<RankingCompetitionTip> tip;

}

void RankingCompetitionTip::SetData(const RankingCompetitionTipVo& vo)
{
    Shown(true);
    img_icon->src = vo.sprite;
    txtName->text = vo.name;
    txtName->Shown(!vo.name.empty());
    list->setData(vo.award, vo.isShowNum);
    obj_tip_one->Shown(true);
    obj_tip_two->Shown(true);
    obj_tip_two->scale = glm::vec2(0.7f);
    world.tweens.To(*obj_tip_two, &Widget::scale, glm::vec2(1), 0.25).With(Ease::BackOut);
}

void RankingCompetitionTip::OnClickPreview() { obj_tip_two->Shown(!obj_tip_two->object->Active()); }

void RankingCompetitionTip::OnClickClose()
{
    Shown(false);
    if (OnClickCloseA)
        OnClickCloseA();
}

void TipPreviewLook::Show(Ptr<RankingCompetitionTipVo> vo, Ref<GameObject> parent, std::function<void()> loadAfter)
{
    // Holds its own copies of the pointer and the callback, because it may run after Show has
    // returned.
    const auto fill = [vo, loadAfter] {
        tip->SetData(*vo);
        if (loadAfter)
            loadAfter();
    };
    if (tip)
        return fill();
    TipLoader::Make("TipPreviewLook", parent, [fill](Ref<GameObject> made) {
        tip = made->Find<RankingCompetitionTip>();
        tip->OnClickCloseA = &TipPreviewLook::Hide;
        made->Add<PreviewCloser>();
        fill();
    });
}

void TipPreviewLook::Hide()
{
    // Comes first because a box that is still loading is not in `tip` yet and would otherwise
    // appear after Hide.
    TipLoader::Cancel("TipPreviewLook");
    if (tip)
        tip->object->Destroy();
    tip = nullptr;
}

/// Shows the details of the costume, and moves the card above the given position.
void TipDressInfo::UpdateUI()
{
    const auto row = Data()->ud->BaseDress();
    cell->Show(Data()->ud);
    txt_name->text = row->name;
    txt_info->text = row->info;
    txt_isEquiped->text = M::Language::DebugGet(Data()->ud->equip != 0 ? 2001 : 2076); // "Worn", "Not worn"
    constexpr float above = 40;
    // The way from the card's present middle to a point 40 above `pos`. With pos (300, 500) and
    // the middle at (200, 400), it is (100, 60). As it is relative, it is added to the shift the
    // card already has.
    const glm::vec2 way = Data()->pos - glm::vec2(0, above) - OnScreen().Middle();
    shift += way;
    alpha = 1;
}
