#include "ui/mainscreen/qualitydropdown.h"

#include "data/texts/language.h"
#include "ui/mainscreen/maintop.h"

DESCRIBE(QualityDropDown, choice, ClickSelect, OnChoice)

/// Whenever the list is shown again, it starts with all qualities.
void QualityDropDown::OnEnable()
{
    ShowAll();
    if (const auto bar = MainTop::instances())
        bar->SetDefaltSort();
}

void QualityDropDown::ShowAll()
{
    quality_ = -1;
    choice->Value(0);
    ShowChoice();
}

void QualityDropDown::ShowChoice() { choice->caption = quality_ < 0 ? M::Language::DebugGet(109) : ""; } // "Quality"

/// Handles the player's choice. Option 0 stands for all qualities, 1 for the best one, 2 for the next, and so on.
void QualityDropDown::OnChoice(int32_t option)
{
    constexpr int32_t best = 4;
    const int32_t chosen = option == 0 ? -1 : best + 1 - option;
    if (std::exchange(quality_, chosen) == chosen)
        return;
    ShowChoice();
    ClickSelect(chosen);
}
