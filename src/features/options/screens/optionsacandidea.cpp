#include "features/options/screens/optionsacandidea.h"

#include "data/base/dataport.h"
#include "data/player/settings.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "platform/device/device.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

using M::Language;

DESCRIBE(OptionsAcAndIdea, closed, activityCodePanel, ideaPanel, facebookPanel, ImgError, txtCodeWarning, txt_info_facebook, txtInputCode,
    txtInputIdea, Ideatab, btnConfirm, ACPanelChangeCode, OnClickConfirm, OnClickCloseUI)

void OptionsAcAndIdea::SetPanel(Panel panel)
{
    curSelectPanel = panel;
    activityCodePanel->Shown(panel == Panel::Code);
    ideaPanel->Shown(panel == Panel::Idea);
    facebookPanel->Shown(panel == Panel::Community);
    txtInputCode->text.clear();
    txtInputIdea->text.clear();
    txtCodeWarning->text.clear();
    ImgError->Shown(false);
    Ideatab->Chosen(0);
    btnConfirm->text = Language::DebugGet(panel == Panel::Community ? 8048 : 8092); // "Visit us", "Confirm"
    if (panel == Panel::Community)
        txt_info_facebook->text = DataPort::BaseInit->info_facebook;
}

/// Shows a warning if the gift code isn't complete. A complete one is exactly as long as the input allows.
void OptionsAcAndIdea::ACPanelChangeCode()
{
    const bool isShort = values::Utf16Length(txtInputCode->text) < size_t(txtInputCode->longest);
    txtCodeWarning->text = isShort ? Language::DebugGet(8039) : ""; // "This code is too short."
    ImgError->Shown(isShort);
}

void OptionsAcAndIdea::OnClickConfirm()
{
    switch (curSelectPanel) {
    case Panel::Code: return SendCode();
    case Panel::Idea: return SendIdea();
    case Panel::Community: device::OpenAddress(DataPort::BaseInit->url_facebook);
    }
}

void OptionsAcAndIdea::SendCode()
{
    ACPanelChangeCode();
    if (ImgError->Shown())
        return TipPort::ViewSys(Language::DebugGet(8039)); // "This code is too short."
    // Removes the keyboard focus, so that the Enter key closes the next message instead of sending the code again.
    world.Find<Ui>()->GiveKeys(nullptr);
    Request("Gift.getPrize", { { "cdkey", txtInputCode->text } }).Send(*this, [](OptionsAcAndIdea&) {
        TipPort::ViewDialogTop(Language::DebugGet(8040)); // "Your gift is on its way. Check your letters."
    });
}

void OptionsAcAndIdea::SendIdea()
{
    if (txtInputIdea->text.empty())
        return TipPort::ViewSys(Language::DebugGet(8041)); // "Please write something first."
    if (Ideatab->Chosen() < 0)
        return TipPort::ViewSys(Language::DebugGet(8042)); // "Please choose a topic."
    Request("Gift.feedBack", { { "info", txtInputIdea->text }, { "type", Ideatab->Chosen() } }).Send(*this, [](OptionsAcAndIdea& self) {
        self.txtInputIdea->text.clear();
        TipPort::ViewSys(Language::DebugGet(8043)); // "Thank you for your feedback."
    });
}
