#include "ui/common/persons/dressupcontroller.h"

#include "data/heroes/rolelooks.h"

namespace M::MountPoints {

void DressUpController::Person(Ref<stage::Body> body, std::string ownLook)
{
    body_ = body;
    ownLook_ = std::move(ownLook);
    Show();
}

/// Draws the figure anew if its clothes have changed.
void DressUpController::Show()
{
    if (!body_)
        return;
    const std::string look = RoleLooks::Dressed(ownLook_, dressDCache_);
    if (body_->look.text != look)
        body_->look = stage::FigureText::Read(look);
}

void DressUpController::changeDress(const DressTable& dressD, bool isDressShop)
{
    DressTable now = isDressShop ? dressDCache_ : dressD;
    if (isDressShop) {
        for (int32_t part = DressTable::Head; part <= DressTable::Weapon; ++part)
            if (!dressD[part].empty())
                now[part] = dressD[part];
        if (!dressD.held.empty())
            now.held = dressD.held;
    }
    dressDCache_ = std::move(now);
    Show();
}

void DressUpController::changeDress(std::string_view dressStr, bool isDressShop)
{
    // the models of hat, coat and wings, and the held weapon; any other text is ignored
    if (std::ranges::count(dressStr, ',') == 3)
        changeDress(DressTable::Read(dressStr), isDressShop);
}

void DressUpController::revertDressAll()
{
    dressDCache_ = {};
    Show();
}

void DressUpController::revertDressOne(int32_t part)
{
    dressDCache_[part].clear();
    Show();
}

}
