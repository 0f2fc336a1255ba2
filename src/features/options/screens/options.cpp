#include "features/options/screens/options.h"

#include "core/application.h"
#include "core/gameconfig.h"
#include "core/messagebus.h"
#include "core/theworld.h"
#include "core/uservo.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/options/port.h"
#include "data/options/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/player/settings.h"
#include "data/texts/language.h"
#include "features/options/screens/optionstelinfo.h"
#include "features/options/screens/tiplanguage.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "sdk/vessikarsdk.h"
#include "town/scene/localrolecreater.h"
#include "ui/common/dialogs/tiploader.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

using M::Language;

DESCRIBE(Options, txt_name, txt_Lv, txt_server, txt_Id, txt_OpenID, barExp, tabBtns, panelMySetting, panelGameSetting, account,
    optionsAcAndIdea, btnSecure, btnActiv, btnKeFu, btnZhangHu, btnFaceBook, toggleHDR, togglePlayerInfo, urlCont, cellInfoParent,
    onClickMySetting, onClickGameSetting, OnShowChangePwdView, OnShowRegister, OnClickActivityCode, OnClickIdea, OnClickFaceBook,
    OnChangedPlayerInfo, onChangHDR, OnClickSharpness, OnResetName, ChangeLanguage, OnClickUserBtn, OnClickCallService, OnLogout,
    OnClickCloseGame, clickBGClose, onClickClose)

namespace {

Ref<Widget> PageOf(const Component& panel) { return panel.object->Find<Widget>(); }

}

void Options::OnStart()
{
    onClickMySetting();
    btnActiv->Shown(GameConfig::canCDKey());
    btnKeFu->Shown(GameConfig::canShowBtnKeFu()); // customer service
    btnZhangHu->Shown(GameConfig::canShowBtnKeFu() || !VessikarSDK::SDKConnect()->IsSDK()); // the player's account
    btnFaceBook->Shown(DataPort::BaseInit && DataPort::BaseInit->isShowFaceBook);
    ShowHDR();
    MessageBus::AddListener(ConstUtility::MESSAGEGAMESETTING, *this, &Options::ShowHDR);
    toggleHDR->changed.Add(*this, &Options::onChangHDR);
    DataPort::user->onValueChanged.Add(*this, &Options::SetInfo);
    SetInfo();
    togglePlayerInfo->On(DataPort::option->user && DataPort::option->user->personaldata == "1"); // until the server's reply
    togglePlayerInfo->changed.Add(*this, &Options::OnChangedPlayerInfo);
    setQQURL();
}

/// Shows the button for registering an account as long as the player uses a visitor account.
void Options::OnFrame() { btnSecure->Shown(SDK::isVisitor); }

void Options::SetInfo()
{
    const Ptr<User>& user = DataPort::user->GetUser();
    txt_server->text = UserVO::zoneName;
    txt_name->text = Escaped(user->name);
    txt_Lv->text = LevelText();
    txt_Id->text = std::to_string(user->uid);
    txt_OpenID->text = Language::DebugGet(8049, { UserVO::openid }); // "Account ID: {0}"
}

/// Returns the level and the experience, such as "12  (340/900)". At the highest level, a word replaces the numbers.
std::string Options::LevelText()
{
    const User& user = *DataPort::user->GetUser();
    const int32_t next = std::min(user.lv, GameConfig::PET_LV_MAX) + 1;
    const auto level = DBH().SelectFirstDB<Base_exp>("base_exp", "exp2>=? and lv=?", {}, { user.exp, next });
    const bool isHighest = !level || user.lv >= GameConfig::PET_LV_MAX;
    barExp->value = isHighest ? 1 : float(user.exp) / float(std::max(level->exp, 1));
    // "Highest level"
    return fmt::format("{}  {}", user.lv, isHighest ? Language::DebugGet(61) : fmt::format("({}/{})", user.exp, level->exp));
}

// Pages

void Options::ShowPage(Ref<Widget> page)
{
    for (const Ref<Widget>& each : { panelMySetting, panelGameSetting, PageOf(*account), PageOf(*optionsAcAndIdea) })
        each->Shown(each == page);
}

void Options::OnBackKey()
{
    if (PageOf(*account)->Shown() || PageOf(*optionsAcAndIdea)->Shown())
        onClickMySetting();
    else
        UIViewController::OnBackKey();
}

void Options::Show(OptionsAccount::Form form)
{
    ShowPage(PageOf(*account));
    account->Show(form);
}

void Options::Show(OptionsAcAndIdea::Panel panel)
{
    ShowPage(PageOf(*optionsAcAndIdea));
    optionsAcAndIdea->SetPanel(panel);
}

// Data from the server

/// Requests the contacts that this page shows, and the state of the switch for the player's personal data.
void Options::setQQURL()
{
    Request("Options.getSetInfo").Send(*this, [](Options& self, const json::object& reply) {
        if (const json::value* shown = reply.if_contains("personaldata"))
            self.togglePlayerInfo->On(values::ParsedInt(*shown) == 1);
        if (const json::value* lines = reply.if_contains("settingInfo"))
            self.ShowContacts(values::Text(*lines)); // called last, since it throws if the text is invalid
    });
}

/// Shows at most three contacts to the developers, which the server separates by "#".
void Options::ShowContacts(const std::string& lines)
{
    constexpr size_t most = 3;
    auto contacts = values::Split(lines, '#');
    contacts.resize(std::min(contacts.size(), most));
    urlCont->Shown(!contacts.empty());
    for (const std::string& contact : contacts)
        templates.Make<OptionsTelInfo>("OptionsTelInfo", *cellInfoParent)->SetInfo(contact);
}

void Options::OnChangedPlayerInfo(bool on) { Request("Options.setPersonal", { { "on_off", on } }).Send(*this); }

void Options::onChangHDR(bool on) { DataPort::option->isHDR(on); }
void Options::ShowHDR() { toggleHDR->On(DataPort::option->isHDR()); }
void Options::OnClickSharpness() { TipLoader::Make("TipSharpness", TipPort::tipCanvasTf(), {}); }

// Buttons that leave the window

void Options::OnResetName() { MainController::OpenUI("ResetName"); }

void Options::ChangeLanguage() { TipLanguage_Cover::Show(); }

/// Opens the page of the publisher's SDK or, without a publisher, the game's own page for the account.
void Options::OnClickUserBtn()
{
    if (VessikarSDK::SDKConnect()->IsSDK())
        return VessikarSDK::showPersonView();
    MainController::OpenUI("Account");
}

void Options::OnClickCallService() { VessikarSDK::showHelpCenter("Main"); }
void Options::clickBGClose() { MainController::CloseUI("Options"); }

/// Closes the window. In the form for registering an account, only returns to the settings.
void Options::onClickClose() { PageOf(*account)->Shown() && account->IsRegistering() ? onClickMySetting() : clickBGClose(); }

void Options::OnClickCloseGame() { Application::Quit(); }

void Options::OnLogout() { TipPort::ViewAnswer(Language::DebugGet(8028), LeaveGame); } // "Log out and return to the login screen?"

void Options::LeaveGame()
{
    Quorl2::Walk::LocalRoleCreater::SavePos(/*isClear=*/true); // so that the next player doesn't start at this player's position
    TheWorld().Get<audio::Mixer>().StopList();
    VessikarSDK::logout(/*lCover=*/true);
}
