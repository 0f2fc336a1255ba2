#include "features/options/screens/tiplanguage.h"

#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "features/options/screens/options.h"
#include "platform/ui/templates.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(LanguageListLabelVo, name, key, sort, isShow)
DESCRIBE(LanguageList, language)
DESCRIBE(TipLanguage_Cover, list, OnPick, OnClickClose)
DESCRIBE(TipLanguage_CoverCell, txtName, mark)

void TipLanguage_Cover::Show()
{
    if (!TheWorld().Find<TipLanguage_Cover>())
        templates.Make("TipLanguage_Cover", TheWorld(), UIController::CanvasFront());
}

void TipLanguage_Cover::OnStart()
{
    auto rows = templates.Data<LanguageList>("Languages")->language;
    std::erase_if(rows, [](const auto& row) { return !row.isShow; });
    std::ranges::stable_sort(rows, {}, &LanguageListLabelVo::sort);
    std::vector<Ptr<LanguageListLabelVo>> shown;
    for (const auto& row : rows)
        shown.push_back(New<LanguageListLabelVo>(row));
    list->Rows(shown);
}

/// Changes the language after a question. A player who is in the game is logged out, since all screens must be created again.
void TipLanguage_Cover::OnPick(int32_t row)
{
    const std::string key = list->Rows().at(size_t(row)).Record<LanguageListLabelVo>()->key;
    if (key == GlobalData::I()->LanguageCode())
        return;
    TipPort::ViewAnswer(LanguageCoverData::GetCover(160), [key] { // "This returns you to the login screen. Change the…"
        GlobalData::I()->ChooseLanguage(key);
        if (TheWorld().Get<Scenes>().Active() != DataConfig::coverName())
            Options::LeaveGame(); // All screens are created again after the next login, in the new language.
    });
}

void TipLanguage_CoverCell::Show(const Any& data)
{
    const auto row = data.Record<LanguageListLabelVo>();
    object->name = row->key;
    txtName->text = row->name;
    mark->Shown(row->key == GlobalData::I()->LanguageCode());
}
