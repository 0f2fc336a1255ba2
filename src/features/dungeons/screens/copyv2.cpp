#include "features/dungeons/screens/copyv2.h"

#include "battle/flow/gameinfo.h"
#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/starboxport.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/media.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "presentation/sound/soundmanager.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(SelectChapterCell, objRect, loadBG, textName, txt_number, lock, rnode)
DESCRIBE(CopyV2, tabCtrl, chapterView, currMapObj, txtStars, boxBar, boxes, onClickSelectChapter, onClickPass, OnClickTab, OnClickBox)

using M::Language;

namespace {

/// This screen shows a map of its own at once, so there is no loading screen before it.
const bool registered = MainController::OnOpening("CopySelectV2", [](std::string&, OpenOptions& options) {
    options.isShowLoading = false;
    return true;
});

bool IsOpen(const CopySelectChapterVO& chapter) { return chapter.dataUser && DataPort::user->Lv() >= chapter.dataBase->openLv; }

}

/// Shows a chapter with its picture. Locked ones are grey.
void SelectChapterCell::Show(const Any& given)
{
    const auto chapter = given.Record<CopySelectChapterVO>();
    textName->text = chapter->dataBase->chapterName;
    txt_number->text = std::to_string(chapter->dataBase->part);
    grey = !IsOpen(*chapter);
    lock->Shown(grey);
    const Base_copy& row = *chapter->dataBase;
    const std::string picture = CopyChapterMap::Picture(Base_copy::TYPE_MAIN, row.part), small = picture + "_small";
    loadBG->src = media::Find(small).empty() ? picture : small; // other servers may have older pictures
    Slide();
    constexpr std::array<const char*, 3> maps { "normal", "elite", "hard" };
    rnode->SetNodeName(fmt::format("root/copy/{}/copy_{}/prize", maps.at(size_t(row.type - Base_copy::TYPE_MAIN)), row.part));
}

void SelectChapterCell::Slide()
{
    constexpr float normalX = 0, selectX = 14, near = 5;
    objRect->frame = isChosen ? "cardon" : "card";
    const float goal = isChosen ? selectX : normalX;
    world.tweens.Kill(*objRect);
    if (!isChosen || std::abs(objRect->shift.x - goal) < near)
        objRect->shift.x = goal;
    else
        world.tweens.To(*objRect, &Widget::shift, glm::vec2(goal, 0), 0.3);
}

void CopyV2::OnCreate()
{
    UIViewController::OnCreate();
    WeakTip::onClickBtnNext(object, "CopyOpen"); // an event that tutorials may wait for
    DataPort::user->onValueChanged.Add(*this, &CopyV2::OnUser);
}

/// Updates the list of chapters, since a new level may have unlocked one.
void CopyV2::OnUser(Ptr<User>) { chapterView->Refresh(); }

void CopyV2::OnBeforeShow()
{
    isToJump_ = true;
    Data(GetPinelineData().Record<Vo_CopySelect>());
}

/// Plays the usual background music again, unless the screen is closed for a battle.
void CopyV2::OnDestroy()
{
    if (MainController::instance() && !M::Battle::GameInfo::isLoadFight())
        MainController::PlayBGSound();
}

void CopyV2::UpdateUI()
{
    const Ptr<Base_copy> stage = DataPort::copy->GetBaseByID(Data()->copyID);
    stage ? Open(stage->type, stage->part) : Open(1, 1); // the first chapter of the ordinary stages
}

void CopyV2::OnAfterShow()
{
    M::Common::SoundManager::I()->PlayKeyList({ "StageMap" });
    if (std::exchange(isToJump_, false))
        GotoJump();
}

void CopyV2::Open(int32_t type, int32_t part)
{
    const Ptr<User_copy> last = DataPort::copy->getLastCopy(type, /*isComplete=*/0);
    copyType = type;
    chapter = part > 0 ? part : last ? last->chapter : 1;
    if (tabCtrl->Chosen() != type - 1)
        tabCtrl->Chosen(type - 1);
    chapters_.clear();
    int32_t shown = 0;
    for (const Ptr<Base_copy>& row : DataPort::copy->ListBase(fmt::format("part!=0 and pass=1 and type={}", type))) {
        chapters_.push_back(New<CopySelectChapterVO>(row));
        if (row->part == chapter)
            shown = int32_t(chapters_.size()) - 1;
    }
    chapterView->Rows(chapters_);
    chapterView->Chosen(shown);
    UpdateMap();
}

Any CopyV2::LeftWith() const
{
    const auto shown = std::ranges::find(chapters_, chapter, [](const auto& each) { return each->dataBase->part; });
    return shown == chapters_.end() ? Any() : Any(New<Vo_CopySelect>((*shown)->dataBase->id, /*isOpenReady=*/false, /*isLastSeen=*/true));
}

/// Shows the map of the current chapter, the number of stars won there, and the boxes for them.
void CopyV2::UpdateMap()
{
    currMapObj->SetData(copyType, chapter);
    const auto& stages = currMapObj->listVO;
    txtStars->text = fmt::format("{}/{}", DataPort::copy->GetAllStar(chapter, copyType), 3 * stages.size());
    ShowBoxes();
}

// ---- The boxes for the chapter's stars ----

/// Shows the boxes of the chapter, and whether the player has enough stars for them.
void CopyV2::ShowBoxes()
{
    using State = BoxOfBar::State;
    const int32_t stars = DataPort::copy->GetAllStar(chapter, copyType);
    std::vector<BoxOfBar> content;
    for (const auto& row : DataPort::starBox->GetBaseStarByCid(chapter, copyType)) {
        const bool isOpened = DataPort::starBox->IsOpened(chapter, copyType, content.size());
        const State state = stars < row->star ? State::Unfinished : isOpened ? State::Claimed : State::Claimable;
        const auto withIcon
            = [](int32_t number) { return Func::MoneyItemToIcon("star", 30, "", /*isChangeNum=*/true) + std::to_string(number); };
        // "Claimed", "Needs {0}. You have {1}."
        content.push_back({ row->prizes, row->star, state,
            state == State::Claimed ? Language::DebugGet(15) : Language::DebugGet(7006, { withIcon(row->star), withIcon(stars) }) });
    }
    boxes->Shown(!content.empty());
    boxes->SetData(std::move(content), stars);
}

/// Claims the award of one of the chapter's boxes, and shows it.
void CopyV2::OnClickBox(int32_t index)
{
    Request("Copy.GetBoxPrize", { { "index", index + 1 }, { "chapter", chapter }, { "copyType", copyType } })
        .Send(*this, [](CopyV2& screen, const json::object& reply) {
            screen.ShowBoxes();
            if (const json::value* award = reply.if_contains("award"))
                MainController::OpenUI("TipAwardNew", { .data = values::Text(*award) });
        });
}

// Also called for the first tab when the screen opens. That call is ignored, because the map already shows the right chapter.
void CopyV2::OnClickTab(int32_t index)
{
    if (index + 1 == copyType)
        return;
    currMapObj->alpha = 0;
    world.tweens.To(*currMapObj, &Widget::alpha, 1.f, 0.3).Real();
    Open(index + 1, 0);
}

void CopyV2::onClickSelectChapter(int32_t row)
{
    const CopySelectChapterVO& picked = *chapters_.at(size_t(row));
    if (!IsOpen(picked)) {
        // "Opens at level {0}.", "Clear the previous chapter first."
        TipPort::ViewSys(picked.dataUser ? Language::DebugGet(7068, { picked.dataBase->openLv }) : Language::DebugGet(7067));
        for (size_t i = 0; i < chapters_.size(); ++i) {
            if (chapters_[i]->dataBase->part == chapter)
                chapterView->Chosen(int32_t(i));
        }
        return;
    }
    if (picked.dataBase->part == chapter)
        return;
    WeakTip::onClickBtnNext(object, fmt::format("CopyChapter{}", picked.dataBase->part));
    chapter = picked.dataBase->part;
    UpdateMap();
}

void CopyV2::onClickPass(Ptr<CopySelectChapterVO> stage)
{
    currMapObj->UpdateSelect(*stage);
    MainController::OpenUI("ReadyFightV2", { .data = stage });
}

/// Opens the stage in the screen's argument, or shows a notice why that isn't possible.
void CopyV2::GotoJump()
{
    Teach::StepNext(2); // tells the tutorial that the stage map is open
    const Ptr<Base_copy> stage = Data() ? DataPort::copy->GetBaseByID(Data()->copyID) : nullptr;
    if (!stage || Data()->isLastSeen)
        return;
    const bool isElite = stage->type == Base_copy::TYPE_ELITE;
    if (isElite && !OpenFunc::IsOpen(BtnFuncCellType::j精英副本)) {
        data = nullptr;
        return TipPort::ViewSys(Language::DebugGet(7011)); // "Elite stages aren't open yet."
    }
    if (!DataPort::copy->isOpenChapterID(stage->part, Base_copy::TYPE_MAIN))
        return TipPort::ViewSys(Language::DebugGet(isElite ? 7012 : 7013)); // "This elite chapter isn't…", "This chapter isn't open…"
    const Ptr<User_copy> record = DataPort::copy->GetCopyBuyID(stage->id);
    if (!record)
        return TipPort::ViewSys(Language::DebugGet(7014)); // "Clear the previous stage first."
    if (Data()->isOpenReady)
        onClickPass(New<CopySelectChapterVO>(record));
}
