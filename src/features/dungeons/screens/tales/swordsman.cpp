#include "features/dungeons/screens/tales/swordsman.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/records.h"
#include "data/dungeons/sidestoriesport.h"
#include "data/fights/rows.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "features/dungeons/screens/stageinfo.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/above.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/mainscreen/challengehub.h"

#include <fmt/format.h>

DESCRIBE(Sword::SwordsmanPassCell, img, txtNum, lockObj, starObj, stars)
DESCRIBE(SwordsmanIntCell, img, txtName, txtLock, lockObj, iconTrans, redNode)
DESCRIBE(Swordsman, inCells, cells, panelChapter, panelPass, contPass, tab, txtNum, txtInfo, txtStars, txtChapter, imgHead, box, readyFight,
    redNodes, heroTip, tipIcon, txtTipName, txtTipInfo, OnClickChapter, onClickStage, OnClickPass, OnClickBox, onClickBack, OnClickHero,
    onClickCloseTip, OnClickHelp)

using M::Language;

namespace {

constexpr int32_t announced = -1; // the value of `openLv` for chapters that will only come with a later version

std::string NewsOf(int32_t chapter) { return fmt::format("root/strengthen/outcast/chapter_{}", chapter); }

std::string OfStage(int32_t chapter, int32_t stage) { return fmt::format("chapter={} and stage={}", chapter, stage); }

}

// ---- Cells ----

Sword::PassVo::PassVo(Ptr<Base_copyactivity_outcast> row)
    : dataBase(std::move(row))
    , dataUser(DataPort::copySwordsman->GetCopyBuyID(dataBase->id))
{
}

Sword::PassVo::PassVo(Ptr<User_copyactivity_outcast> record)
    : dataBase(record->baseData())
    , dataUser(std::move(record))
{
}

/// Shows a level with the portrait of one of its enemies.
void Sword::SwordsmanPassCell::UpdateUI()
{
    const auto enemies = values::Numbers(Data()->dataBase->eid);
    const auto enemy = enemies.empty() ? nullptr : DBH().GetBaseData<Base_enemy>(enemies[0]); // as in the preparation of the fight
    if (enemy)
        AssetBundleTrack::GetSetImageSprite(img, "icon/head", enemy->urlPic);
    const bool isReached = bool(Data()->dataUser);
    txtNum->text = std::to_string(Data()->dataBase->pass);
    lockObj->Shown(!isReached);
    starObj->Shown(isReached);
    for (size_t i = 0; i < stars.size(); ++i) {
        const bool isWon = isReached && i < Data()->dataUser->starMissionStatus.size() && Data()->dataUser->starMissionStatus[i] == "1";
        stars[i]->src = StarPicture(isWon);
    }
    grey = !isReached;
}

/// Shows a chapter with its hero. A press on the hero's icon tells where to get cards.
void SwordsmanIntCell::UpdateUI()
{
    const Base_copyactivity_outcast& row = *Data();
    const bool isOpen = row.openLv != announced && DataPort::user->Lv() >= row.openLv;
    img->Data(DBH().GetBaseData<Base_pet>(row.pid));
    txtName->text = row.chapterName;
    lockObj->Shown(!isOpen);
    // "Opens at level {0}."
    txtLock->text = isOpen ? "" : row.openLv == announced ? Language::DebugGet("dungeons/coming") : Language::DebugGet(78, { row.openLv });
    redNode->SetNodeName(NewsOf(row.chapter));
    img->grey = !isOpen;
    const auto hero = New<CommonCellData>(fmt::format("p_{}:1", row.pid));
    hero->hideNum = true;
    iconTrans->Data(hero);
    iconTrans->onPointerClick = [](Ref<CommonCell> cell) {
        const auto pet = cell->Data()->originData.Record<Base_pet>();
        if (const Ref<Swordsman> screen = pet ? Above<Swordsman>(*cell) : nullptr)
            screen->onClickTip(*pet);
    };
}

// ---- Chapters ----

void Swordsman::OnCreate()
{
    UIViewController::OnCreate();
    panelPass->Shown(false);
}

void Swordsman::OnStart()
{
    ChallengeHub::Enter(*this);
    contPass->dragEnd.Add(*this, &Swordsman::OnDragEnd);
    chapters_ = DataPort::copySwordsman->ListBase("stage=1 and pass=1");
    inCells->Rows(chapters_);
}

/// Opens what the screen's argument names: a level, a record or a chapter.
void Swordsman::OnBeforeShow()
{
    const Any given = GetPinelineData();
    if (const auto pass = given.Record<Sword::PassVo>())
        return OpenPass(pass);
    if (const auto record = given.Record<User_copyactivity_outcast>(); record && record->baseData())
        return OpenPass(New<Sword::PassVo>(record));
    if (const auto* wanted = given.Value<int32_t>())
        if (const auto last = DataPort::copySwordsman->getLastCopyBuyChapter(*wanted, /*isComplete=*/0))
            OpenPass(New<Sword::PassVo>(last));
}

void Swordsman::OnClickChapter(int32_t row)
{
    if (heroTip->Shown())
        return; // the press only closes the tip about a hero's cards
    const Base_copyactivity_outcast& first = *chapters_.at(size_t(row));
    if (first.openLv == announced)
        return TipPort::ViewSys(Language::DebugGet("dungeons/coming"));
    if (DataPort::user->Lv() < first.openLv)
        return TipPort::ViewSys(Language::DebugGet(78, { first.openLv })); // "Opens at level {0}."
    constexpr double opening = 0.35;
    TipPort::ViewBlock(*this); // touches are blocked during the animation of the opening book
    world.Get<audio::Mixer>().Play("Paging");
    world.tweens.To(*panelChapter, &Widget::scale, glm::vec2(1.15f), opening).With(Ease::QuadIn).Real();
    world.tweens.To(*panelChapter, &Widget::alpha, 0.f, opening).Real().Then(*this, [this, wanted = first.chapter] {
        TipPort::ViewUnblock(*this);
        panelChapter->scale = glm::vec2(1);
        panelChapter->alpha = 1;
        WeakTip::onClickBtnNext(object, fmt::format("ClickSwordsmanChapter{}", wanted)); // an event that tutorials may wait for
        OpenChapter(wanted);
    });
}

/// Opens a chapter. It starts with the stage that contains the furthest level of the player.
void Swordsman::OpenChapter(int32_t wanted)
{
    const auto last = DataPort::copySwordsman->getLastCopy(wanted, /*isComplete=*/0);
    const auto row = DataPort::copySwordsman->BaseFirst(OfStage(wanted, last ? last->stage : 1));
    if (row)
        OpenPass(New<Sword::PassVo>(row));
}

/// Shows the stage to which a level belongs, with the chapter's hero and a tab for each of the chapter's stages.
void Swordsman::OpenPass(const Ptr<Sword::PassVo>& pass)
{
    const auto& port = *DataPort::copySwordsman;
    chapter = pass->dataBase->chapter;
    if (!panelPass->Shown()) {
        imgHead->alpha = 0;
        world.tweens.To(*imgHead, &Widget::alpha, 1.f, 0.6).Real();
    }
    panelChapter->Shown(false);
    panelPass->Shown(true);
    const auto isOfChapter = [this](const auto& copy) { return copy->chapter == chapter && copy->isPass; };
    const auto all = port.ListBase(fmt::format("chapter={}", chapter));
    txtNum->text = fmt::format("{}/{}", std::ranges::count_if(port.GetCopyAll(), isOfChapter), all.size());
    txtChapter->text = pass->dataBase->chapterName;
    imgHead->Data(DBH().GetBaseData<Base_pet>(pass->dataBase->pid));
    for (size_t i = 0; i < stages; ++i) {
        const bool isThere = std::ranges::any_of(all, [&](const auto& row) { return row->stage == int32_t(i) + 1; });
        isThere ? tab->show(int32_t(i)) : tab->hide(int32_t(i));
        redNodes.at(i)->SetNodeName(isThere ? fmt::format("{}/stage_{}/getPrize", NewsOf(chapter), i + 1) : "");
    }
    stage = pass->dataBase->stage; // set again, because hiding tabs has selected the first one
    tab->Chosen(stage - 1);
    ShowStage();
}

void Swordsman::onClickBack()
{
    if (!contPass->object->Active())
        return setReadyFightShowHide(false);
    constexpr double closing = 0.35;
    panelPass->Shown(false);
    panelChapter->Shown(true);
    panelChapter->scale = glm::vec2(1.15f);
    panelChapter->alpha = 0;
    world.tweens.To(*panelChapter, &Widget::scale, glm::vec2(1), closing).With(Ease::QuadOut).Real();
    world.tweens.To(*panelChapter, &Widget::alpha, 1.f, closing).Real();
    inCells->Refresh();
}

void Swordsman::OnClickHero()
{
    const auto first = DataPort::copySwordsman->BaseFirst(OfStage(chapter, /*stage=*/1));
    const auto hero = first ? DBH().GetBaseData<Base_pet>(first->pid) : nullptr;
    if (hero)
        onClickTip(*hero);
}

void Swordsman::onClickTip(const Base_pet& hero)
{
    const auto content = New<CommonCellData>(fmt::format("pf_{}:1", hero.id));
    content->hideNum = true;
    tipIcon->Data(content);
    txtTipName->text = content->name;
    txtTipInfo->text = Language::DebugGet("dungeons/heropieces", { hero.name });
    heroTip->Shown(true);
}

void Swordsman::OnClickHelp() { TipPort::ViewExplain(26); } // the rules of the side stories

// ---- The levels of a stage ----

void Swordsman::onClickStage(int32_t index)
{
    stage = index + 1;
    WeakTip::onClickBtnNext(object, fmt::format("ClickStage{}", stage));
    ShowStage();
}

/// Swiping to the left or right turns to the next or previous stage, like the pages of a book.
void Swordsman::OnDragEnd(Touch touch)
{
    constexpr float least = 20;
    const float way = touch.start.x - touch.at.x;
    const int32_t next = stage + (way > 0 ? 1 : -1);
    if (std::abs(way) < least || next < 1 || next > int32_t(stages) || !DataPort::copySwordsman->BaseFirst(OfStage(chapter, next)))
        return;
    world.Get<audio::Mixer>().Play("Paging");
    tab->Chosen(next - 1);
    onClickStage(next - 1);
}

/// Lists the levels of the current stage.
void Swordsman::ShowStage()
{
    std::vector<Ptr<Sword::PassVo>> passes;
    for (const auto& row : DataPort::copySwordsman->ListBase(OfStage(chapter, stage)))
        passes.push_back(New<Sword::PassVo>(row));
    txtInfo->text = passes.empty() ? "" : passes.front()->dataBase->infostage;
    cells->Rows(passes);
    setReadyFightShowHide(false);
    ShowBoxes();
}

/// Shows either the preparation of a fight or the list of levels.
void Swordsman::setReadyFightShowHide(bool isShown)
{
    readyFight->Shown(isShown);
    contPass->Shown(!isShown);
}

void Swordsman::OnClickPass(int32_t row)
{
    const auto pass = cells->Rows().at(size_t(row)).Record<Sword::PassVo>();
    if (!pass->dataUser)
        return TipPort::ViewSys(Language::DebugGet("dungeons/passfirst"));
    if (DataPort::user->Lv() < pass->dataBase->openLv)
        return TipPort::ViewSys(Language::DebugGet(78, { pass->dataBase->openLv })); // "Opens at level {0}."
    setReadyFightShowHide(true);
    readyFight->SetData(pass);
    WeakTip::onClickBtnNext(object, "SwordsmanReadyFight");
}

/// Shows the boxes that can be opened with the stars of the current stage.
void Swordsman::ShowBoxes()
{
    using State = BoxOfBar::State;
    const auto record = DataPort::copySwordsman->GetUserStarBoxByCid(chapter, stage);
    const auto opened = record ? values::Split(record->isopen) : std::vector<std::string>();
    const int32_t stars = DataPort::copySwordsman->GetAllStar(chapter, stage);
    std::vector<BoxOfBar> content;
    for (const auto& row : DBH().SelectDB<Base_copyactivity_outcast_box>(
             "base_copyactivity_outcast_box", "chapter = ? and stage = ?", "star", { chapter, stage })) {
        const bool isOpened = content.size() < opened.size() && opened[content.size()] != "0";
        const State state = stars < row->star ? State::Unfinished : isOpened ? State::Claimed : State::Claimable;
        const auto withIcon
            = [](int32_t number) { return Func::MoneyItemToIcon("star", 30, "", /*isChangeNum=*/true) + std::to_string(number); };
        // "Claimed", "Needs {0}. You have {1}."
        content.push_back({ row->prize, row->star, state,
            state == State::Claimed ? Language::DebugGet(15) : Language::DebugGet(7006, { withIcon(row->star), withIcon(stars) }) });
    }
    const auto all = int32_t(3 * cells->Rows().size());
    txtStars->text = fmt::format("{}/{}", stars, all);
    box->SetData(std::move(content), stars, all);
}

void Swordsman::OnClickBox(int32_t index)
{
    Request("CopyActivityCombat.getBoxAward", { { "index", index + 1 }, { "chapter", chapter }, { "stage", stage } })
        .Locks(box)
        .Quietly()
        .Send(*this, [](Swordsman& screen, const json::object& reply) {
            screen.ShowBoxes();
            if (const json::value* award = reply.if_contains("award"))
                MainController::OpenUI("TipAwardNew", { .data = values::Text(*award) });
        });
}
