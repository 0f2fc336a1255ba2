#include "features/activities/screens/games/eggcell.h"

#include "assets/packs/assetbundletrack.h"
#include "data/activities/eggport.h"
#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/base/dataport.h"
#include "data/texts/language.h"
#include "data/things/funcport.h"
#include "features/activities/model/eggbreak.h"
#include "game/func.h"
#include "game/singleton.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(EggGameCell, trans_cell, btn_cost, btn_free, txt_cost, txt_allFree, txt_free, txt_time, img_cost, img_free, imgEgg,
    obj_freeCondition, obj_freeAll, shine, shells, listMayGets, UpdateFreeTime, Burst, OnClickCostBtnFunc, OnClickFreeBtnFunc)
DESCRIBE(EggGameExchange, txt_orgin, txt_exchange, img_orgin, img_exchange)

using M::Language;

namespace {

/// Shows the picture for an entry of an award text. Gold and pearls have small icons of their own.
void ShowPicture(const Ref<Image>& image, const std::string& award)
{
    const CommonCellData content(award);
    const bool isMoney = award.starts_with("gold") || award.starts_with("spar");
    if (isMoney)
        image->src = DataPort::func->MoneyIcon(award.substr(0, 4));
    else
        AssetBundleTrack::GetSetImageSprite(image, content.urlPicBundle, content.urlPic);
}

}

void EggGameCell::UpdateUI()
{
    const Base_plan_egg& egg = *data->baseData;
    trans_cell->Show(egg.award1);
    imgEgg->tint = theme::Color::Read(fmt::format("q{}*1.2", std::clamp(egg.quality, 0, 6))); // the color of the egg's quality
    shine->tint = theme::Color::Read(fmt::format("q{}@70", std::clamp(egg.quality, 0, 6)));
    SetListCells();
    CancelLater("UpdateFreeTime");
    UpdateFreeTime();
}

/// Lists the possible prizes: three in the first row, any others in the second.
void EggGameCell::SetListCells()
{
    std::vector<std::string> prizes = values::Split(EggPrizes(data->baseData->award2));
    const size_t first = std::min<size_t>(prizes.size(), 3);
    listMayGets.at(0)->setData(std::vector(prizes.begin(), prizes.begin() + first), false); // false: without numbers
    listMayGets.at(1)->Shown(prizes.size() > first);
    listMayGets.at(1)->setData(std::vector(prizes.begin() + first, prizes.end()), /*isShowNum=*/false);
}

/// Updates the buttons. While the player waits for a free break, this is called each second for the countdown.
void EggGameCell::UpdateFreeTime()
{
    const Base_plan_egg& egg = *data->baseData;
    const auto user = DataPort::activityYY->gameEgg->GetUserData(data->pid);
    const EggBreak now(egg, user.get(), Singleton::Instance()->curServerTime());
    const bool isItem = now.way == EggBreak::Way::Item, isWaiting = now.way == EggBreak::Way::Time && now.isKnown && !now.isOpen;
    txt_time->alpha = isWaiting ? 1.f : 0.f;
    txt_time->text = Language::DebugGet(9079, { Func::dateFormat("xx:xx:xx", now.left) }); // "Free in {0}"
    btn_cost->Shown(!now.isOpen);
    btn_free->Shown(now.isOpen);
    img_cost->src = DataPort::func->MoneyIcon("spar");
    txt_cost->text = std::to_string(now.price);
    obj_freeCondition->Shown(isItem);
    obj_freeAll->Shown(!isItem);
    txt_allFree->text = Language::DebugGet(9073) + (now.way == EggBreak::Way::Times ? fmt::format("({})", now.left) : ""); // "Free"
    txt_free->text = now.left < 100 ? fmt::format("( {} )", now.left) : "( 99+)";
    if (isItem)
        ShowPicture(img_free, fmt::format("ei_{}:1", now.item));
    CancelLater("UpdateFreeTime");
    if (isWaiting)
        Later(1, "UpdateFreeTime");
}

void EggGameCell::Break()
{
    world.Get<audio::Mixer>().Play("EggCracks");
    imgEgg->turn = -7;
    world.tweens.To(*imgEgg, &Widget::turn, 7.f, 0.09).ThereAndBack(6).With(Ease::Linear);
    Later(0.55, "Burst"); // after the last swing
}

/// Ends the animation: shells fly, and a new egg grows in place of the broken one.
void EggGameCell::Burst()
{
    world.Get<audio::Mixer>().Play("EggOpens");
    world.tweens.Kill(*imgEgg);
    imgEgg->turn = 0;
    shells->Burst(34);
    shine->scale = glm::vec2(2.2f);
    world.tweens.To(*shine, &Widget::scale, glm::vec2(1), 0.9);
    imgEgg->scale = glm::vec2(0);
    world.tweens.To(*imgEgg, &Widget::scale, glm::vec2(1), 0.5).Delay(0.5).With(Ease::BackOut);
}

void EggGameExchange::UpdateUI()
{
    ShowPicture(img_orgin, data->orginData);
    ShowPicture(img_exchange, data->exchangeData);
    txt_orgin->text = std::string(values::EntryOfAll(data->orginData, 1, ':'));
    txt_exchange->text = std::string(values::EntryOfAll(data->exchangeData, 1, ':'));
}
