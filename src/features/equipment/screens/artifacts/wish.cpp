#include "features/equipment/screens/artifacts/wish.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/dots/redmessage.h"
#include "data/equipment/artifactport.h"
#include "data/equipment/artifactrecords.h"
#include "data/equipment/artifactrows.h"
#include "data/texts/language.h"
#include "features/equipment/model/wishes.h"
#include "features/equipment/screens/artifacts/superequip.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/costrow.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(SuperEquipWishCell, txt_time, txt_mustGetNum, txt_free, txt_open, cell_mustGet, cell_rateGet, btn_click, obj_non, img_art,
    tran_container, OnClickBtnConfirm)
DESCRIBE(SuperEquipWishController, obj_timeGain, trans_container, fx_canGet, txt_timeGain, txt_wishLv, txt_wishTimes, txt_next,
    slider_timeGain, slider_wish, btn_get, fx_wish, UpdateTimeGain, OnClickGetGain)

using M::Language;

namespace {

constexpr int32_t any = -1; // stands for all artifacts where a wish is looked up

}

// ---- One wish ----

/// Shows what the wish brings and how long it takes. If the artifact's grade is too low for it, tells which grade is needed.
void SuperEquipWishCell::UpdateUI()
{
    txt_time->text = Language::Get(10035, { std::to_string(data->time) }); // "# h"
    const auto must = New<CommonCellData>(data->mustOP);
    const auto artifact = DataPort::artifact->GetUserAritfact(data->aid);
    const auto& level = DataPort::artifact->userWish;
    const auto reached = DataPort::artifact->ListbaseArtifactWishUpgrade.First(
        [&](const Base_artifact_wish_upgrade& row) { return level && row.lv == level->lv; });
    const float factor = (artifact ? WishFactor(*artifact) : 1) * (1 + (reached ? reached->up : 0));
    txt_mustGetNum->text = fmt::format("+{}", values::Shown(std::round(factor * float(must->num) * 10) / 10)); // rounded to one decimal
    must->hideNum = true;
    cell_mustGet->Data(must);
    const std::vector<std::string> chances = values::Split(data->rateOP, '|');
    cell_rateGet->Data(chances.empty() ? nullptr : New<CommonCellData>(chances.front()));

    const bool isOpen = artifact && artifact->lv >= data->open;
    txt_time->grey = !isOpen;
    btn_click->Shown(isOpen);
    tran_container->Shown(isOpen);
    txt_free->Shown(isOpen);
    obj_non->Shown(!isOpen);
    if (isOpen)
        return HandlerOpen();
    curStatus = Status::Locked;
    AssetBundleTrack::GetSetImageSprite(img_art, "icon/artifact", fmt::format("{}_{}", data->aid, data->open));
    const auto row = Rows<Base_artifact>().Find(data->aid);
    txt_open->text = Language::Get(10036, { row ? row->name : "", std::to_string(data->open - 1) }); // "Opens when # is at +#"
}

void SuperEquipWishCell::ShowButton(int32_t text, bool isBright, bool isUsable)
{
    btn_click->text = Language::Get(text);
    btn_click->frame = isBright ? "gold" : "quiet";
    btn_click->grey = !isUsable;
    btn_click->touch = isUsable ? Touchable::On : Touchable::Off;
}

/// Shows a wish that is open: whether it can be made or collected, or another one is under way.
void SuperEquipWishCell::HandlerOpen()
{
    const auto finished = DataPort::artifact->GetUserArtifactWishOnWished(any),
               running = DataPort::artifact->GetUserArtifactWishOnWishing(any);
    const auto isOurs = [this](const Ptr<User_artifact_wish_log>& log) { return log && log->aid == data->id; };
    curStatus = isOurs(finished) ? Status::CanCollect : finished || running ? Status::Blocked : Status::CanWish;
    if (isOurs(finished))
        ShowButton(10054, /*isBright=*/true); // "Collect"
    else if (!finished && isOurs(running))
        ShowButton(10037, /*isBright=*/true, /*isUsable=*/false); // "Wishing…"
    else
        ShowButton(10038, /*isBright=*/false); // "Wish"
    const int32_t left = DataPort::artifact->FreeWishes(*data);
    isFree_ = left > 0;
    txt_free->Shown(isFree_);
    tran_container->Shown(!isFree_);
    tran_container->grey = isOurs(finished) || isOurs(running); // the price of the next wish, since this one is paid
    txt_free->text = Language::Get(10039, { std::to_string(left), std::to_string(data->free) }); // "Free: #/#"
    if (!isFree_)
        tran_container->Show(data->cost);
}

/// Makes the wish or claims its awards, depending on its state. If neither is possible, a notice tells why.
void SuperEquipWishCell::OnClickBtnConfirm()
{
    if (curStatus == Status::CanCollect && OnClickGain)
        return OnClickGain(*data);
    if (curStatus == Status::Blocked) {
        const auto finished = DataPort::artifact->GetUserArtifactWishOnWished(any);
        const auto log = finished ? finished : DataPort::artifact->GetUserArtifactWishOnWishing(any);
        const bool isOther = log && log->BaseData() && log->BaseData()->aid != data->aid;
        return TipPort::ViewSys(Language::Get(isOther ? 10053 : 10041)); // "Another artifact's wish must…", "Another wish must…"
    }
    if (curStatus != Status::CanWish)
        return;
    if (isFree_ && DataPort::artifact->FreeWishes(*data) < 1)
        return TipPort::ViewSys(Language::Get(10040)); // "No free wishes left today."
    if (!isFree_ && !DataPort::artifact->IsUpgradeItemEnough(data->cost))
        return TipPort::ViewSys(Language::Get(10033)); // "Not enough materials."
    if (OnClickBtnAction)
        OnClickBtnAction(data->id);
}

// ---- The panel ----

void SuperEquipWishController::SetData(const Ptr<User_artifact>& ua, bool isShow)
{
    Shown(ua && isShow);
    if (!ua || !isShow)
        return;
    curArt = ua;
    Redraw();
}

/// Updates the whole tab from the player's records.
void SuperEquipWishController::Redraw()
{
    if (!curArt || !Shown())
        return;
    wishing = DataPort::artifact->GetUserArtifactWishOnWishing(any);
    UpdateCells();
    ShowLevel();
    UpdateTimeGain();
    SetWishingData();
    UpdateRedMessage();
}

/// Shows the wishes of the current artifact. Missing cells are created, and spare ones are hidden.
void SuperEquipWishController::UpdateCells()
{
    auto rows
        = Where(DataPort::artifact->ListBaseArtifactWish.All(), [this](const Base_artifact_wish& row) { return row.aid == curArt->aid; });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->sort; });
    for (size_t i = 0; i < std::max(rows.size(), listCell.size()); ++i) {
        if (i == listCell.size()) {
            const Ref<SuperEquipWishController> self(*this);
            listCell.push_back(templates.Make<SuperEquipWishCell>("SuperEquipWishCell", *trans_container));
            listCell[i]->OnClickBtnAction = [self](int32_t aid) { self->OnStartWish(aid); };
            listCell[i]->OnClickGain = [self](const Base_artifact_wish& row) { self->Collect(row.id); };
        }
        listCell[i]->Shown(i < rows.size());
        if (i < rows.size())
            listCell[i]->Data(rows[i]);
    }
}

/// Shows the wish level. A player who hasn't made a wish yet has no record.
void SuperEquipWishController::ShowLevel()
{
    const auto& record = DataPort::artifact->userWish;
    const int32_t lv = record ? record->lv : 0, made = record ? record->time : 0;
    const auto next
        = DataPort::artifact->ListbaseArtifactWishUpgrade.First([lv](const Base_artifact_wish_upgrade& row) { return row.lv == lv + 1; });
    txt_wishLv->text = Language::Get(10042, { std::to_string(lv) }); // "Wish level #"
    txt_next->Shown(bool(next));
    txt_next->text = next ? Language::Get(10045, { values::Shown(std::round(next->up * 1000) / 10) }) : ""; // "Next level: +#%"
    // "Wishes: #/#", "Highest level"
    txt_wishTimes->text = next ? Language::Get(10046, { std::to_string(made), std::to_string(next->time) }) : Language::Get(10044);
    slider_wish->value = next && next->time > 0 ? std::clamp(float(made) / float(next->time), 0.f, 1.f) : 1;
}

void SuperEquipWishController::OnEnable() { SetWishingData(); }

/// Starts the countdown if a wish is in progress.
void SuperEquipWishController::SetWishingData()
{
    if (!curArt)
        return;
    wishing = DataPort::artifact->GetUserArtifactWishOnWishing(any);
    if (wishing && !std::exchange(isTicking_, true))
        Repeat(1, 1, "UpdateTimeGain");
}

void SuperEquipWishController::CancelUpdateTimeGain()
{
    isTicking_ = false;
    CancelLater("UpdateTimeGain");
}

/// Updates the time left for the running wish, and shows when it has come true.
void SuperEquipWishController::UpdateTimeGain()
{
    const auto isHere
        = [this](const Ptr<User_artifact_wish_log>& log) { return log && log->BaseData() && log->BaseData()->aid == curArt->aid; };
    const int32_t left = wishing ? wishing->endTime - Singleton::Instance()->curServerTime() : 0;
    if (wishing && left < 1) { // the time of the wish is over
        wishing = nullptr;
        CancelUpdateTimeGain();
        UpdateCells();
        UpdateRedMessage();
    }
    const bool isRunning = isHere(wishing);
    const bool isFinished = !wishing && isHere(DataPort::artifact->GetUserArtifactWishOnWished(any));
    obj_timeGain->Shown(isRunning);
    fx_canGet->Shown(isFinished);
    btn_get->Shown(isFinished);
    SetFxWishPosition(isRunning || isFinished ? curArt->aid - 1 : -1);
    if (!isRunning)
        return;
    const float whole = static_cast<float>(std::max(1, wishing->BaseData()->time * 3600));
    txt_timeGain->text = Language::Get(10047, { Func::dateFormat("xx:xx:xx", left) }); // "Ready in #"
    slider_timeGain->value = std::clamp((whole - static_cast<float>(left)) / whole, 0.f, 1.f);
}

/// Shows the mark of one artifact, or of none if `position` is -1.
void SuperEquipWishController::SetFxWishPosition(int32_t position)
{
    for (size_t i = 0; i < fx_wish.size(); ++i)
        fx_wish[i]->Shown(static_cast<int32_t>(i) == position);
}

void SuperEquipWishController::UpdateRedMessage()
{
    if (const auto screen = SuperEquipController::instance())
        screen->UpdateCurRedStatus();
    DataPort::redMessage->UpdateMessageByName("artifact/wish");
    DataPort::redMessage->UpdateMessageByName("artifact");
}

/// Makes a wish. `aid` is its id.
void SuperEquipWishController::OnStartWish(int32_t aid)
{
    Request("Artifact.artifact_wish", { { "aid", aid } }).Send(*this, &SuperEquipWishController::Redraw);
}

/// Claims the awards of a fulfilled wish. `aid` is its id.
void SuperEquipWishController::Collect(int32_t aid)
{
    Request("Artifact.artifact_wish_award", { { "aid", aid } }).Send(*this, &SuperEquipWishController::GainCallBack);
}

/// Claims the awards of the wish that has been fulfilled.
void SuperEquipWishController::OnClickGetGain()
{
    if (const auto finished = DataPort::artifact->GetUserArtifactWishOnWished(any))
        Collect(finished->aid);
}

/// Called when the player has got the awards of a wish: shows them.
void SuperEquipWishController::GainCallBack(const json::object& reply)
{
    if (const json::value* awards = reply.if_contains("addWards"))
        MainController::OpenUI(UIViewName::TIP_EGG_AWARDS, { .data = values::TextForm(*awards) });
    templates.Make("ArtifactRise", *btn_get->Parent()); // a child of the parent, because the button itself is hidden
    Redraw();
}
