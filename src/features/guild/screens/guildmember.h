#pragma once

#include "data/guild/guildjump.h"
#include "data/guild/records.h"
#include "features/guild/screens/columnsort.h"
#include "net/socketcontroller.h"
#include "ui/common/widgets/rowguard.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/pace.h"
#include "ui/framework/views/uiviewcontroller.h"

class GuildAdditionController;
class GuildInformation;
class PlayerRow;
class TabController;
struct Base_guild;
struct Base_guild_activity;

/// A row of the list: a member of the guild, or a player who has applied.
struct Guild_ManageVo {
    Guild_ManageVo() = default;
    explicit Guild_ManageVo(const Ptr<User_guild_member>& member);
    /// Creates a row from an application and the data of the player who sent it.
    Guild_ManageVo(const Ptr<User_guild_apply>& application, const json::object& player);

    std::string name;
    int32_t lv = 0, fight = 0, uid = 0, time = 0, roleId = 0, dressId = 0;
    Ptr<User_guild_member> userMember;
    Ptr<User_guild_apply> userApply;
    bool isSelect = false;
};

/// The content of the guild's home, with five tabs: information, members, activities, bonuses and applications.
class Guild_Member : public Box {
public:
    /// The numbers with which other screens open a tab.
    static constexpr int32_t Type_Manage = 1, Type_Activ = -1, Type_Apply = 4;

    static Ref<Guild_Member> instance();
    /// Requests all members, and opens the guild's home at a tab.
    static void Show(int32_t openType);
    /// Opens the tab that the argument of the guild's home names, or the one that a closing activity has chosen.
    void OnBeforeEnter(const Any& data);
    void BeforeLeave();

    /// Selects a member, and shows the buttons for what the player may do with this member. Null ends the selection.
    void OnSelect(const Ptr<Guild_ManageVo>& row);
    int32_t Page() const { return type_curr; }
    /// Updates the applications with the reply after the player has accepted or refused some.
    void removeApply(const json::object& reply);

private:
    using enum GuildTab::Tab;
    /// The functions of the two buttons below the list, which depend on the chosen member. The server has separate numbers for both sides.
    enum class Left : uint8_t { None, HandOver, Appoint };
    enum class Right : uint8_t { None, Dismiss, Remove };

    void OnCreate() override;
    void OnStart() override;
    void changeMenber() { isChanged_ = true; }
    void OnFrame() override;
    void updataUI();
    void ShowRows(const Ptr<Guild_ManageVo>& old);
    void CloseAllObj();

    // The tabs
    void OnTab(int32_t tab);
    void OnClickInformation();
    void OnClickManage();
    void OnClickActivity();
    void OnClickAddition();
    void OnClickApply();

    // Shows how many members are online.
    void CountOnline();
    static std::pair<int32_t, int32_t> Standing();
    void AskForTheOthers();
    void ForgetTheOthers(const json::object& reply);
    void FillMembers();
    void OnPick(int32_t index);
    void ShowButtons();
    void Manage(int32_t type);
    void onClickLeft();
    void onClickRight();
    void onClickExitGuild();
    void OnClickFriend();
    void OnClickSort(int32_t column);
    void OnClickSetting();

    // The tab with applications
    void toGetApply();
    void AskForApplications(Curtain curtain);
    void OnNews();
    void LookAgain();
    void ShowApplications(const json::object& reply);
    void toJava(int32_t type);
    void OnClickOneKeyYes() { toJava(1); }
    void OnClickOneKeyNo() { toJava(0); }
    void deleteApplyList(std::string_view uids);

    Ref<TableView> tbView;
    Ref<List> TableViewActivity;
    Ref<TabController> tabCont;
    Ref<Widget> btnApply, btnsContManage, btnsContApply, objManage, objApply, listPage, btnSetting;
    Ref<Label> txt_member, txt_Online_Num;
    Ref<Button> btnLeft, btnRight, btnInfo;
    Ref<GuildInformation> _GuildInformation;
    Ref<GuildAdditionController> _GuildAdditionController;
    std::vector<Ref<Image>> addsubimg;

    Left clickTypeLeft = Left::None;
    Right clickTypeRight = Right::None;
    Ptr<Guild_ManageVo> currSelectVO;
    std::vector<Ptr<Guild_ManageVo>> dataList;
    int32_t type_curr = Information, numZhangLao = 0; // type_curr: the open tab; numZhangLao: the number of elders
    Ptr<User_guild_member> dataMy;
    Ptr<Base_guild> baseGuild;
    ColumnSort sort_;
    Pace pace_;
    std::pair<int32_t, int32_t> askedAt_; // Standing() when the other members were last requested
    bool isChanged_ = false;
};

/// A row with a member's duty, donations and last login, or with an applicant and two buttons.
class Guild_MemberCell : public UIDataController<Guild_ManageVo> {
public:
    void UpdateUI() override;

private:
    void ShowMember();
    void Answer(int32_t type);
    void OnClickYes() { Answer(1); }
    void OnClickNo() { Answer(0); }

    Ref<PlayerRow> player;
    Ref<Widget> contManage, contApply;
    Ref<Label> imgLabel; // the duty
    Ref<Label> txtManageOfferAll, txtManageOfferWeek, txtManageStatus;
    RowGuard guard_;
};
