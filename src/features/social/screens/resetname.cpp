#include "features/social/screens/resetname.h"

#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/gems-items/port.h"
#include "data/gems-items/rows.h"
#include "data/heroes/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/marketport.h"
#include "data/shop/rows.h"
#include "data/shop/tipbuyvo.h"
#include "data/social/missionresetname.h"
#include "data/texts/language.h"
#include "features/social/model/renaming.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(ResetName, resetName, txtTip, onClickRank, onClickSure, onClickCancel)

namespace {

/// The reasons for which a name is refused. The server's reply contains these numbers, too.
enum Reason : int32_t { BadLength, Forbidden, Taken, Tampered, NoCard };

}

/// Returns the messages for refused names. Missions have messages of their own.
const ResetName::Reasons& ResetName::Texts() const
{
    // a wrong length, a forbidden word, a name that somebody has, "That didn't work. Please try again.", and no rename card
    static constexpr Reasons usual { 19052, 19055, 19056, 19058, 19057 }, ofMission { 4019, 4020, 4021, 4022, 4023 };
    return mission ? ofMission : usual;
}

/// Tells the player why a name was refused. If a rename card is missing, the player is offered to buy one.
void ResetName::Tell(int32_t reason)
{
    if (reason == NoCard)
        OfferCard();
    if (reason >= 0 && reason < int32_t(Texts().size()))
        TipPort::ViewSys(M::Language::DebugGet(Texts()[reason]));
}

void ResetName::OnBeforeShow()
{
    const Any data = GetPinelineData();
    const auto* mode = data.Value<std::string>();
    mission = data.Record<MissionResetName>();
    isInit = mission || (mode && *mode == "init");
    txtTip->text = M::Language::DebugGet(isInit ? 8044 : NeedsCard() ? 8046 : 8045); // "4 to 12 characters", "A new name…", "Free until…"
    names.emplace();
    isDone_ = false;
    if (isInit)
        onClickRank();
}

bool ResetName::NeedsCard() const { return !isInit && DataPort::user->Lv() >= RenameCardLevel; }

/// Fills in a random name: one for boys or for girls, depending on the main hero.
void ResetName::onClickRank()
{
    resetName->text = names->GetRankName(DataPort::user->GetUser()->roleId == BaseIDSet::MAIN_ROLE.front(), world.random);
}

void ResetName::onClickSure()
{
    const std::string name = resetName->text;
    if (!isDone_ && checkItem() && names->checkFilters(name, Texts()[BadLength], Texts()[Forbidden]))
        Request("Main.ResetName", { { "isInit", int32_t(isInit) }, { "rename", name } }).Send(*this, &ResetName::CBHandler);
}

void ResetName::onClickCancel() { MainController::CloseUI(object->name); }

/// Returns whether the player has a rename card, if one is necessary. Otherwise, the player is offered to buy one.
bool ResetName::checkItem()
{
    if (!NeedsCard() || DataPort::item->GetUserBag(BaseIDSet::ITEM_RENAME_CARD))
        return true;
    Tell(NoCard);
    return false;
}

/// Opens the dialog to buy a rename card, if the shop sells it.
void ResetName::OfferCard()
{
    const auto good = DataPort::exchange->GetBuyAwardID(fmt::format("i_{}", BaseIDSet::ITEM_RENAME_CARD));
    const auto item = DataPort::item->ListBaseItem.Find(BaseIDSet::ITEM_RENAME_CARD);
    if (good && item)
        TipPort::ViewBuy(New<TipBuyVo>(TipBuyVo { .name = item->name,
            .info = item->info,
            .price = float(good->price),
            .originData = item,
            .baseId = good->id,
            .isChangeNum = false }));
}

/// Handles the reply to the request for a new name: shows why it was refused, or closes the screen.
void ResetName::CBHandler(const json::object& reply)
{
    if (const json::value* refused = reply.if_contains("ResetNameErr"))
        return Tell(values::ParsedInt(*refused));
    if (!reply.contains("rename"))
        return Tell(Tampered);
    isDone_ = true;
    DataPort::pet->setUserName(DataPort::user->GetUser()->name);
    if (!mission)
        TipPort::ViewSys(M::Language::DebugGet(isInit ? 19059 : 19060)); // "Welcome!", "Done."
    else if (mission->cb)
        mission->cb();
    onClickCancel();
}
