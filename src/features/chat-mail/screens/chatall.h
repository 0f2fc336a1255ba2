#pragma once

#include "data/ports/chat.h"
#include "data/tables/social.h"
#include "features/chat-mail/screens/sending.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class ChatFly;
class ChatList;
class ChatPrivateController;
class TabController;

/// Whether the player's level allows talking to others. If not, tells the player which level does.
bool MayTalk();
/// Gives the input the focus again after a click beside it. On touch screens it does nothing, as that would open the keyboard.
void WriteOn(Input& input);
/// Hides a picker when a touch has ended neither on it nor on the button that shows it.
void CloseBeside(Widget& picker, const Widget& opener, const Ref<Widget>& pressed);
/// Fills a screen's picker of faces. Each calls the screen's `OnClickFace` with its code.
void FillFaces(Object& screen, Grid& faces);
/// Writes the code of a face, if there is room for it, and hides the picker.
void WriteFace(Input& input, Widget& picker, const std::string& code);

/// The chat: what is said in the world, in the guild, between two players and by the game itself. It opens with a ChatJumpType.
class ChatAll : public UIViewController<> {
private:
    /// In the order of the tabs.
    enum Channel : int32_t { World, Guild, Private, System };

    void OnCreate() override;
    void OnBeforeShow() override;
    void OnDestroy() override;
    void OnLine(ChatMsgType kind, const Ptr<ChatData>& line);
    void OnReceivedChat(std::string type, json::object message);
    void AskForWhispers();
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
    int32_t autoFlyShowTime = 30; // seconds until an older line flies by
    Sending sending_;
};

/// A picture that goes into the text.
class ChatFaceButton : public Button { };

/// A phrase that is sent often.
class ChatPhraseCell : public UIDataController<Base_chatTip> {
private:
    void UpdateUI() override;

    Ref<Label> txtPhrase;
};
