#include "ui/common/widgets/dialog.h"

#include "platform/ui/above.h"
#include "platform/ui/templates.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewcontroller.h"

/// Makes the back key close a dialog that is part of a screen, rather than the screen.
class DialogBack : public ClosesOnBack {
private:
    void OnBackKey() override { object->Find<Dialog>()->close(); }
};
DESCRIBE(DialogBack)

DESCRIBE(Dialog, title, isClosable, isBesideClosed, close, help)
DESCRIBE(DialogHead, plaque, txtTitle, btnClose, btnHelp)

void Dialog::OnCreate()
{
    const auto copied = transform->Find("DialogHead"); // there already if this dialog is a copy of another one
    head_ = (copied ? copied : templates.Make("DialogHead", *this))->Find<DialogHead>();
    head_->transform->Index(0); // so that searches by name find the screen's own elements first
    head_->btnClose->click.Add(*this, &Dialog::Close);
    head_->btnHelp->click.Add(*this, &Dialog::Help);
    if (const auto behind = Parent(); behind && isClosable && isBesideClosed)
        behind->click.Add(*this, &Dialog::Close);
}

/// If the dialog is a part of a screen and has a handler of its own for closing, the back key calls that handler.
void Dialog::OnStart()
{
    const auto owner = Parent();
    if (close && owner && !owner->object->Find<UIViewController<>>() && !object->Find<DialogBack>())
        object->Add<DialogBack>();
}

/// Updates the title and the buttons on the upper edge when a member of the dialog has changed.
bool Dialog::Changed()
{
    if (head_) {
        head_->plaque->Shown(!title.empty());
        head_->txtTitle->text = title;
        if (w.IsWritten())
            head_->plaque->w = std::min(360.f, w.points - 210); // leaves room for the lanterns and buttons of a narrow dialog
        head_->btnClose->Shown(isClosable);
        head_->btnHelp->Shown(bool(help));
    }
    return Column::Changed();
}

/// Handler of the cross and of a tap beside the dialog.
void Dialog::Close()
{
    if (close)
        return close();
    if (const auto screen = Above<UIViewController<>>(*this))
        screen->OnBackKey();
}
