#include "ui/framework/cells/pieces.h"

#include "ui/framework/main/maincontroller.h"

DESCRIBE(WindowHead, text, txtTitle, btnClose)
DESCRIBE(Purse, src, isPlus, icon, plus, txtCount)

void CloseViewAround(const Widget& element)
{
    for (Ref<Widget> each = element.Parent(); each; each = each->Parent())
        if (const auto view = each->object->Find<UIView>(); view && UIViewManager::FindPanel(view->object->name))
            return MainController::CloseUI(view->object->name);
}

void WindowHead::OnCreate()
{
    txtTitle->text = text;
    btnClose->click.Add(*this, &WindowHead::Close);
}

void WindowHead::Close() { CloseViewAround(*this); }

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
