#pragma once

#include "data/base/fwdports.h"
#include "data/base/port.h"

#include <cstdint>
#include <functional>

// The ports are deleted with the world. Without this attribute, every file that includes this header would also contain code to destroy
// them when the program ends.
#pragma clang attribute push([[clang::no_destroy]], apply_to = variable(is_global))

/// The registry of all ports. A port is the client's live copy of one part of the player's state: `DataPort::user->data`. Include the
/// header of the port that you use. All ports belong to the running world, and every login begins with a Reset.
class DataPort {
public:
    /// Replaces all ports by new ones, so that nothing of the last login remains.
    static void Reset();
    /// Registers a function that clears state belonging to an account, such as notices that wait to be shown. It is called at each login
    /// and when the world ends. `static const bool registered = DataPort::OfAccount([] { waiting.clear(); });`
    static bool OfAccount(std::function<void()> forget);
    /// Registers a function to call at the beginning of each login, such as one that stops a service of the previous login.
    static bool AtReset(std::function<void()> work);

    /// Whole days since the game server opened; -1 until the server has sent them.
    static inline int32_t openServerTime = -1;

    static inline constinit PortOf<UserPort> user;
    static inline constinit PortOf<PetPort> pet;
    static inline constinit PortOf<EquipPort> equip;
    static inline constinit PortOf<Port_EquipMaster> equipMaster;
    static inline constinit PortOf<Port_WuLing> wulin; // the challenge of masks
    static inline constinit PortOf<Port_Reiki> reiki; // the hero spirit
    static inline constinit PortOf<Port_PlanBetting> planBetting; // the turn disc
    static inline constinit PortOf<TeamBossPort> teamboss;
    static inline constinit PortOf<ItemPort> item;
    static inline constinit PortOf<Port_Dig> dig;
    static inline constinit PortOf<DressPort> dress;
    static inline constinit PortOf<RidePort> ride;
    static inline constinit PortOf<Port_copy> copy;
    static inline constinit PortOf<Port_copyActivity> copyAct;
    static inline constinit PortOf<Port_copyActivity_dig> copyDig;
    static inline constinit PortOf<Port_copySwordsman> copySwordsman; // the side stories
    static inline constinit PortOf<Port_copyCampaign> copyCampaign;
    static inline constinit PortOf<Port_mission> mission;
    static inline constinit PortOf<Port_missionDrama> missionDrama;
    static inline constinit PortOf<Port_missionDaily> missionDaily;
    static inline constinit PortOf<Port_sign> sign;
    static inline constinit PortOf<AchievePort> achieve;
    static inline constinit PortOf<NotePort> note;
    static inline constinit PortOf<GiftPort> gift;
    static inline constinit PortOf<MailBLL> mail;
    static inline constinit PortOf<OptionBLL> option;
    static inline constinit PortOf<VipPort> vip;
    static inline constinit PortOf<FuncPort> func;
    static inline constinit PortOf<GoldPointingPort> goldPointting;
    static inline constinit PortOf<CompositeBLL> composite;
    static inline constinit PortOf<NoticePort> notice;
    static inline constinit PortOf<TipPort> tip;
    static inline constinit PortOf<RaidsPort> raids;
    static inline constinit PortOf<Port_chat> chat;
    static inline constinit PortOf<SocialBLL> social;
    static inline constinit PortOf<Port_Exchange> exchange;
    static inline constinit PortOf<GetWayToName::GetWayPortV2> getWay;
    static inline constinit PortOf<BoxBag> box;
    static inline constinit PortOf<ChargeCardPort> chargeCard;
    static inline constinit PortOf<FarmPort> farm;
    static inline constinit PortOf<StarBoxPort> starBox;
    static inline constinit PortOf<Port_Maid> maid;
    static inline constinit PortOf<Port_Tower> tower;
    /// Constants that the server sends at the start. Only the first ones of a login are used.
    static inline constinit Ptr<Base_init> BaseInit;
    static inline constinit PortOf<CopyActivNumProt> copyLiLianNum; // the fights left today in each mode
    static inline constinit Ptr<User_teamboss_show> teambossShow;
    /// The reward for the player's first recharge. Only the first one that arrives in a login is used.
    static inline constinit Ptr<PortFirstChargeAward> firstCharge;
    static inline constinit PortOf<Port_Rune> rune;
    static inline constinit PortOf<Port_Chest> chest;
    static inline constinit PortOf<Port_Guild> guild;
    static inline constinit PortOf<Manito_port> manito; // the guild members who are worshipped
    static inline constinit PortOf<NoticeAct_port> noticeAct; // the notices that advertise activities
    static inline constinit PortOf<Port_Activity> activity;
    static inline constinit PortOf<Port_ActivitySnatch> activitySnatch;
    static inline constinit PortOf<Port_ActivitySnatchLog> activitySnatchLog;
    static inline constinit PortOf<Port_ActivityTreasure> activityTreasure;
    static inline constinit PortOf<Port_ActivityTreasureLog> activityTreasureLog;
    static inline constinit PortOf<PuzzlePort> puzzle;
    static inline constinit PortOf<Port_RewardOrder> port_RewardOrder; // the bounties
    static inline constinit PortOf<Port_GuildFight> guildFight;
    static inline constinit PortOf<BuyBackPort> bugBack; // the missed awards that can still be bought
    static inline constinit PortOf<Port_ActivityYY> activityYY;
    static inline constinit PortOf<Port_SciencePerson> sciencePerson; // the player's research in the guild
    static inline constinit PortOf<GM_DataPort> GM;
    static inline constinit PortOf<Port_GuessGame> guessGame;
    static inline constinit PortOf<FightProperty> fightProperty;
    static inline constinit PortOf<Port_actionGet> actionGet;
    static inline constinit PortOf<PetStarPort> petStar;
    static inline constinit PortOf<Port_LimitGift> limitGift;
    static inline constinit PortOf<LadderCompetitionPort> ladderCompetitionPort;
    static inline constinit PortOf<HeroContentsPort> heroContentsPort;
    static inline constinit PortOf<RankingCompetitionPort> rankingCompetitionPort;
    static inline constinit PortOf<Port_Ladder> ladder;
    static inline constinit PortOf<Port_Title> title;
    static inline constinit PortOf<Port_TitleRecevie> titleRecevie;
    static inline constinit PortOf<Port_Loader> loader;
    static inline constinit PortOf<Port_RedMessage> redMessage;
    static inline constinit PortOf<RedMessage::Port_RedMessageV2> redV2;
    static inline constinit PortOf<Port_gem> gem;
    static inline constinit PortOf<Port_guideStrengthen> guideStrengthen;
    static inline constinit PortOf<Port_Artifact> artifact;
    static inline constinit PortOf<Port_Charge> charge;
    static inline constinit PortOf<Port_GameConfig> gameConfig;
    static inline constinit PortOf<Port_Seven> seven;
    static inline constinit PortOf<Port_newRank> newRank;
    static inline constinit PortOf<Port_Fetter> fetter; // bonds between heroes
    static inline constinit PortOf<Port_Number2String> num2str;
    static inline constinit PortOf<Port_WorldBoss> worldBoss;
    static inline constinit PortOf<Port_violation> violations;

    /// Whether the offer for the first recharge may still open by itself, which happens once per login.
    static inline bool isFirstLoginImpulse = true;
    /// Whether the first arrival in town since the login is over, in spite of the name. Until then, new items aren't announced.
    static inline bool isFirstLogin = false;
};

#pragma clang attribute pop
