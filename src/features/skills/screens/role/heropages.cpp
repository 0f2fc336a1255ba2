#include "features/skills/screens/role/heropages.h"

#include "data/heroes/records.h"
#include "platform/ui/templates.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(HeroPages, tabs, place, pages, OnClickTab)

void HeroPages::UpdateUI() { OnClickTab(tabs->Chosen()); }

/// Shows a page, which is created when it is first needed.
void HeroPages::OnClickTab(int32_t index)
{
    if (!data || index >= std::ssize(pages))
        return;
    for (const auto& [each, made] : made_)
        if (each != index)
            made->Shown(false); // The old page is hidden before the new one is shown, as both may register the same names.
    Ref<Cell>& page = made_[index];
    if (!page)
        page = templates.Make<Cell>(pages[index], *place);
    page->Shown(true);
    page->Show(Any(data));
}
