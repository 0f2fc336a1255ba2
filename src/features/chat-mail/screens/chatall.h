#pragma once

#include "data/chat-mail/chatport.h"
#include "data/social/rows.h"
#include "features/chat-mail/screens/sending.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class ChatFly;
class ChatList;
class ChatPrivateController;
class TabController;

/// Returns whether the player's level is high enough to write to others. If not, shows the required level.
bool MayTalk();
/// Gives the keyboard focus back to the input after a click on something next to it. Does nothing on touch screens, where that would open
/// the on-screen keyboard.
void RefocusInput(Input& input);
/// Hides a panel if a touch has ended outside of it. A touch on the button that opens the panel doesn't count.
void HideUnlessPressed(Widget& picker, const Widget& opener, const Ref<Widget>& pressed);
/// Fills a panel with the emoticons. A tap on one calls the screen's function `OnClickFace` with its code.
void FillFaces(Object& screen, Grid& faces);
/// Adds the code of an emoticon to the input, if there is room for it, and hides the panel.
void WriteFace(Input& input, Widget& picker, const std::string& code);

/// The chat screen, with a tab each for the world, the guild, private chats, and messages of the game itself. It is opened with a
/// ChatJumpType.
class ChatAll : public UIViewController<> {
private:
    /// The channels, in the order of the tabs.
    enum Channel : int32_t { World, Guild, Private, System };

    void OnCreate() override;
    void OnBeforeShow() override;
    void OnDestroy() override;
    void OnLine(ChatMsgType kind, const Ptr<ChatData>& line);
    void OnReceivedChat(std::string type, json::object message);
    void RequestPrivateChats();
    void OnPrivateData();
    void OnSocial();
    void JumpType(ChatJumpType page);
    void ShowBadges();
    void SeeGuildLines();
    void ShowReminder();
    void OnUser();
    bool IsInGuild() const;

    void clickBtn(int32_t channel);
    void GetGuildChat();

    void OnClickSend();
    void SendWorld(const std::string& msg);
    void SendGuild(const std::string& msg, bool isDice);
    void OnGuildSent(const json::object& reply, const std::string& sender);
    void SendPrivate(const std::string& msg);
    void Sent();

    void OnPressEnded(Ref<Widget> pressed, bool isStillOn);
    void OnClickFaces();
    void OnClickFace(const std::string& code);
    void OnClickPhrases();
    void OnPhrase(int32_t row);
    void SendGuildDice();
    void onClickWorldTalk();
    void OnClickGuildBoss();
    void OnClickJoinGuild();
    void updateKeyChatFly(bool isOn);
    void autoChatFly();

    Ref<TabController> tabController;
    Ref<ChatList> worldChannel, guildChannel, sysChannel;
    Ref<ChatPrivateController> privateChannel;
    Ref<ChatFly> chatFly;
    Ref<Input> input;
    Ref<Widget> joinGuild, inputRow, control, expressionPanel, phrasePanel, flyRow;
    Ref<Grid> faces;
    Ref<class List> phrases;
    Ref<Toggle> KeyChatFly;
    Ref<Button> btnGuildDics, guildBossButton, btnFaces, btnPhrases;
    Ref<Label> newMsg, newWorld, newSys, TxtOnlineNum;

    Channel curChannel_ = World;
    int32_t autoFlyShowTime = 30; // seconds until an older line flies across the screen
    Sending sending_;
};

/// An emoticon in the panel from which the player chooses one.
class ChatFaceButton : public Button { };

/// A phrase in the list of frequently used ones.
class ChatPhraseCell : public UIDataController<Base_chatTip> {
private:
    void UpdateUI() override;

    Ref<Label> txtPhrase;
};
