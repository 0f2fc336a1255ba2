#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/texts/language.h"
#include "data/texts/rows.h"
#include "platform/ui/widgets.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewcontroller.h"

// Small windows about possible prizes.

using M::Language;

/// A window that presents a hero without improvements. The argument is the hero's id.
class CallHero : public UIViewController<> {
private:
    void OnClickClose() { OnBackKey(); }
    void OnBeforeShow() override;

    Ref<HeroModel> heroModel;
    Ref<Label> txt_name, txt_rank;
    Ref<QualityImage> img_quality;
    std::vector<Ref<Image>> HookJade; // the hero's stars
};
DESCRIBE(CallHero, heroModel, txt_name, txt_rank, img_quality, HookJade, OnClickClose)

void CallHero::OnBeforeShow()
{
    const Any data = GetPinelineData();
    const int32_t* id = data.Value<int32_t>();
    const auto row = id ? DataPort::pet->SelectFirstBase(*id) : nullptr;
    if (!row)
        return;
    heroModel->ShowHero(row->id);
    txt_name->text = row->name;
    img_quality->Quality(row->quality);
    const auto growth = DBH().SelectFirstDB<Base_grow>("base_grow", "grow = ?", {}, { row->grow });
    txt_rank->text = growth ? growth->rank : "";
    for (int32_t i = 0; i < std::ssize(HookJade); ++i)
        HookJade[i]->grey = !growth || i >= growth->star;
}

/// A window with the player's VIP level and its advantages.
class TipUpdateVip : public UIViewController<> {
private:
    void OnClickClose() { OnBackKey(); }
    void OnBeforeShow() override;
    void OnRecordsChanged() override { OnBeforeShow(); }

    Ref<Label> vipLvText, vipInfoText;
};
DESCRIBE(TipUpdateVip, vipLvText, vipInfoText, OnClickClose)

void TipUpdateVip::OnBeforeShow()
{
    const int32_t lv = DataPort::user->data->vip;
    const auto row = DBH().SelectFirstDB<Base_vip_power>("base_vip_power", "lv = ?", {}, { lv });
    vipLvText->text = Language::DebugGet(10032, { lv }); // "VIP {0} privileges"
    if (row)
        vipInfoText->text = values::Join(values::Split(Language::WithBreaks(row->info), '\n'), "\n");
}
