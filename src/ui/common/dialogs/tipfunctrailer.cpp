/*
 * Announces features that the player hasn't unlocked yet. The button collects and sorts the locked
 * ones and hands them to the window, which fills its list, chooses the first row and describes it.
 * Choosing another row changes `dataCurr`, from which both texts are written. Closing destroys the
 * window, which empties `instance` and lets the next `Show` open a new one.
 */
#include "ui/common/dialogs/tipfunctrailer.h"

#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/missions/rows.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "ui/common/dialogs/tiploader.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(TipFuncTrailer, tbView, txt_info1, txt_info2, selectEvent, onClickClose)
DESCRIBE(TipFuncTrailerCell, txt_name, img)
DESCRIBE(FuncTrailerBtn, ShowAll)

namespace {

Ref<TipFuncTrailer> instance;

/// Returns what unlocks a feature: a mission, or else the player's level and VIP level.
std::string Condition(const Base_openFunc& row)
{
    if (row.openType != 0 && row.mid != 0) {
        const auto mission = Rows<Base_mission>().Find(row.mid);
        // "Finish '{1}' (level {0}).", "Clear '{1}' (level {0})."
        return mission ? M::Language::DebugGet(row.openType == Base_openFunc::OnAccept ? 19073 : 19074, { row.lv, mission->name }) : "";
    }
    // A level of 10 and a VIP level of 3 give two lines, "Opens at level 10." and "Or at VIP 3.";
    // without a level, the only line is "Opens at VIP 3."
    std::string text;
    if (row.lv >= 1)
        text = M::Language::DebugGet(127, { row.lv }) + "\n"; // "Opens at level {0}."
    if (row.vipLv > 0)
        text += M::Language::DebugGet(row.lv >= 1 ? 129 : 128, { row.vipLv }); // "Or at VIP {0}.", "Opens at VIP {0}."
    return text;
}

}

void TipFuncTrailer::Show(Ref<GameObject> parent, std::vector<Ptr<Base_openFunc>> voList)
{
    if (instance)
        return;
    TipLoader::Make("TipFuncTrailer", parent, [voList = std::move(voList)](Ref<GameObject> made) {
        instance = made->Find<TipFuncTrailer>();
        instance->setData(voList);
    });
}

void TipFuncTrailer::setData(std::vector<Ptr<Base_openFunc>> voList)
{
    if (voList.empty())
        return;
    dataList = std::move(voList);
    // Must be set before `updataUI`, which reads it without a check for null.
    dataCurr = dataList.front();
    tbView->Rows(dataList);
    tbView->Chosen(0);
    updataUI();
}

void TipFuncTrailer::updataUI()
{
    txt_info1->text = dataCurr->name2 + "\n" + Condition(*dataCurr);
    txt_info2->text = dataCurr->info;
}

void TipFuncTrailer::selectEvent(int32_t row)
{
    // `at` throws for a row outside the list, so the plain index below needs no check of its own.
    if (dataCurr == dataList.at(size_t(row)))
        return;
    dataCurr = dataList[size_t(row)];
    updataUI();
}

void TipFuncTrailer::onClickClose() { object->Destroy(); }

void TipFuncTrailerCell::Show(const Any& given)
{
    const auto row = given.Record<Base_openFunc>();
    txt_name->text = row->name2;
    img->src = "icon/func/" + row->ico;
    frame = isChosen ? "tabon" : "tab";
}

/// Lists the locked features that have an icon and are announced in advance, those that open first at the top.
void FuncTrailerBtn::ShowAll()
{
    std::vector<Ptr<Base_openFunc>> locked;
    for (const auto& rule : OpenFunc::baseList())
        if (rule->tipNext() == 1 && !rule->ico.empty() && !OpenFunc::IsOpen(rule->typeID))
            locked.push_back(rule);
    // The level decides and the id breaks ties: (5, 20), (5, 7), (3, 30) become (3, 30), (5, 7),
    // (5, 20).
    std::ranges::stable_sort(locked, {}, [](const auto& rule) { return std::tuple(rule->lv, rule->id); });
    TipFuncTrailer::Show(TipPort::tipCanvasTf(), std::move(locked));
}
