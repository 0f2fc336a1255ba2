/*
 * Copies a purse's picture and amount into the widgets that it refers to.
 */
#include "ui/framework/cells/pieces.h"

DESCRIBE(Purse, src, isPlus, icon, plus, txtCount)

void Purse::Show(const std::string& picture, const std::string& amount)
{
    icon->src = src = picture;
    Show(amount);
}

void Purse::OnCreate()
{
    icon->src = src;
    plus->Shown(isPlus);
}
