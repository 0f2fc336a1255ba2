#pragma once

#include <glm/gtc/quaternion.hpp>

#include <cstdint>

/// Names that many parts of the game share, such as messages, tags, layers, asset packs, preferences and room properties.
class ConstUtility {
public:
    // Messages of the MessageBus. The comments say when they are sent or what the receiver has to do, and after ";" what they contain.
    static constexpr auto MESSAGESPAWNITEM = "m_0"; // a wave brought an object; SpawnItemMessage
    static constexpr auto MESSAGECHARACTERENDDIED = "m_1"; // a fighter has died and its death animation has ended; the fighter
    static constexpr auto MESSAGEALARM = "m_2"; // an alarm was raised; AlarmTriggerMessage
    static constexpr auto MESSAGEHITNUMBER = "m_3"; // show a hit number
    static constexpr auto MESSAGEBLOODCREATE = "m_4"; // create a health bar; CreateBloodMessage
    static constexpr auto MESSAGEINGAMEEVENT = "m_5"; // an event in a fight, whose type is the recipient; InGameEventMessage
    static constexpr auto MESSAGETCINEMAUI = "m_6";
    static constexpr auto MESSAGEGAMEEVENT = "m_7"; // an event of the scene, whose type is the recipient, such as MESSAGEFILTERSETFOGSCALE
    static constexpr auto MESSAGECHARACTERDIED = "m_8"; // a fighter died; CharacterDiedEveneMessage
    static constexpr auto MESSAGECHARACTERSTARTDIED = "m_9"; // a fighter begins to die
    static constexpr auto MESSAGEAIEVENT = "m_10";
    static constexpr auto MESSAGEEXTERMINATE = "m_11"; // all waves are defeated; an action to call after the effect
    static constexpr auto MESSAGEONCHARACTERDESTROY = "m_12"; // a fighter was removed from the scene; DestroyMessage
    static constexpr auto MESSAGEPLAYSCENEBG = "m_13"; // play background music; its kind
    static constexpr auto MESSAGEGAMESETTING = "m_14"; // the player has changed settings of this device
    static constexpr auto MESSAGEEEVENTLIGHT = "m_15";
    static constexpr auto MESSAGECHARACTERHIT = "m_16"; // a fighter hit another; CharacterOnHitEveneMessage
    static constexpr auto MESSAGESHOWKILLERINFO = "m_17"; // who has defeated whom in a room battle
    static constexpr auto MESSAGESHOWRESURRECTIONTIME = "m_18"; // show the countdown until the hero revives
    static constexpr auto MESSAGECOMBO = "m_19"; // the combo count changed
    static constexpr auto MESSAGERESETCOMBO = "m_20"; // a combo ended
    static constexpr auto MESSAGEHITSCORE = "m_21"; // a hit has changed the score
    static constexpr auto MESSAGEGAUGETIPTIP = "m_22"; // there isn't enough energy for a move
    static constexpr auto MESSAGESHOWMAINUI = "m_23"; // show or hide the battle interface
    static constexpr auto MESSAGEWARNINGIP = "m_24"; // show the warning before a boss; an action to call after it
    static constexpr auto MESSAGENEWENEMY = "m_25"; // the first enemy of a new kind appears; name of the tip to show
    static constexpr auto MESSAGENETWORKSETTING = "m_26"; // the address of the room service has arrived; settings by name
    static constexpr auto MESSAGEDBINIT = "db_init"; // the table database is open
    static constexpr auto MESSAGESCENEOPENING = "m_27"; // sent when the opening scene has ended, with the argument "end"
    static constexpr auto MESSAGEPRELOADBATTLEASSET = "m_28"; // load the assets that battles need
    static constexpr auto MESSAGEPRELOADAI = "m_29"; // load the behaviour data of enemies
    static constexpr auto MESSAGESSHOWTARTGAMEINFO = "m_30"; // show the animation at the start of a battle
    static constexpr auto MESSAGESTARTGAME = "m_31"; // the battle starts
    static constexpr auto MESSAGEGAMEUIBARK = "m_32"; // play a voice for a series of kills; the sender is the killer
    static constexpr auto MESSAGEATTACROTATE = "m_33"; // the hero should turn to its target
    static constexpr auto MESSAGEFIGHTEND = "m_34"; // the fight is over; FightEndMessage
    static constexpr auto MESSAGEPLAYERCHANGED = "m_37"; // the player controls another hero from now on; the hero
    static constexpr auto MESSAGEAPPLICATIONRESET = "m_35"; // the program releases all assets and loads them again
    static constexpr auto MESSAGELOADMANAGERAWAKE = "m_36"; // the asset loader was created
    static constexpr auto MESSAGEFILTERSETFOGSCALE = "r_1"; // recipient of MESSAGEGAMEEVENT for changes of the fog

    // Special values
    static constexpr glm::vec3 Vector3Null { 0.00001f }; // means that there is no position
    static constexpr glm::quat QuaternionNull { 1, 8.7e-9f, 8.7e-9f, 8.7e-9f }; // means that there is no rotation

    // Pools
    static constexpr auto POOLINGAMEPOOL = "InGamePool";
    static constexpr auto POOLENEMYPOOL = "SpawnEnemy";
    static constexpr auto AI_POOL = "AI_Pool";

    // Tags
    static constexpr auto TagUntagged = "Untagged";
    static constexpr auto TagPlayer = "Player";
    static constexpr auto TagFriend = "Friend";
    static constexpr auto TagEnemy = "Enemy";
    static constexpr auto TagBoss = "Boss";
    static constexpr auto TagTrap = "Trap";
    static constexpr auto TagOppSObject = "OppSObject";
    static constexpr auto TagPlayerSObject = "PlayerSObject";
    static constexpr auto ThirdPartSObject = "ThirdSObject";
    static constexpr auto TagGround = "Ground";
    static constexpr auto TagGameController = "GameController";
    static constexpr auto TagCameraInitializeTr = "CameraInitializeTr";
    static constexpr auto TagPlayerInitializeTr = "PlayerInitializeTr";
    static constexpr auto TagDialogueParent = "DialogueParent";
    static constexpr auto TagEnvironment = "Environment";
    static constexpr auto TagNPCParent = "NPCParent";
    static constexpr auto TagPlayerParent = "PlayerParent";
    static constexpr auto TagRemoteParent = "RemoteParent";
    static constexpr auto TagHideObj = "HideObj";
    static constexpr auto TagMiniAnchor = "MiniAnchor";

    // Layers
    static constexpr auto LayerGround = "Ground";
    static constexpr auto LayerWall = "Wall";
    static constexpr auto LayerCharacterController = "CharacterController";
    static constexpr auto LayerHurtCollider = "LayerHurtCollider";
    static constexpr auto LayerBlockAreaCollider = "LayerBlockAreaCollider";
    static constexpr auto LayerHitCollider = "LayerHitCollider";
    static constexpr auto LayerBodyCollider = "LayerBodyCollider";
    static constexpr auto LayerTopFX = "TopFX";
    static constexpr auto LayerHit = "Hit";
    static constexpr auto LayerProjectile = "Hit";
    static constexpr auto LayerHurt = "Hurt";
    static constexpr auto LayerTargetTrigger = "TargetTrigger";
    static constexpr auto LayerStageObject = "StageObject";
    static constexpr auto LayerTownStageObject = "TownStageObject";
    static constexpr auto LayerGameEventTrigger = "GameEventTrigger";

    // Asset groups and packs
    static constexpr auto BUNDLEKEY_BATTLE1 = "Group_Battle1";
    static constexpr auto BUNDLEKEY_BATTLE2 = "Group_Battle2";
    static constexpr auto BUNDLEPATHNAMES = "bundlePathNames";
    static constexpr auto BUNDLEKWY_SPRITE = "BundleKey_Sprite";
    static constexpr auto BUNDLEKEY_BATTLEASSET = "BundleKey_BattleAsset";
    static constexpr auto BUNDLEKEYUNUNLOAD = "BundleKeyUNUnload";
    static constexpr auto BUNDLEKEYBATTLEPRELOAD = "BundleKeyBattlePreload";
    static constexpr auto BUNDLEOstrelHT = "ostrel/ht";
    static constexpr auto BUNDLEICONSKILL = "icon/skill";
    static constexpr auto BUNDLEDIALOGUE = "sprites/dialogue";
    static constexpr auto BUNDLEDIALOGUEPORTRAITS = "textures/dialogue/portraits";
    static constexpr auto BUNDLENAMESTEX = "textures/names";
    static constexpr auto BUNDLENAMESSPR = "sprites/names";
    static constexpr auto BUNDLEJQNORMALFX = "battle/fx/jvqi/normal";
    static constexpr auto BUNDLEJQFX = "battle/fx/jvqi/";
    static constexpr auto BUNDLEINGAMEUI = "battle/ingameui";
    static constexpr auto BUNDLEINGAMEUINET = "battle/ingameui_net";
    static constexpr auto BUNDLESCENEAUDIOS = "scene/assets/aduios";
    static constexpr auto BUNDLEBUFF = "battle/buff";
    static constexpr auto BUNDLEUISTART = "battle/ui/start";
    static constexpr auto BUNDLEUIEND = "battle/ui/end";
    static constexpr auto BUNDLEUIWORD = "battle/ui/word";
    static constexpr auto BUNDLESCENEOPENING = "battle/scenes/opening";
    static constexpr auto BUNDLEICONBUFF = "icon/buff";
    static constexpr auto BUNDLE_AUDIOS_BARKDIALOGUE = "dialogue/audios/bark";
    static constexpr auto BUNDLE_AUDIOS_TUTORIALIALOGUE = "dialogue/audios/tutorial";
    static constexpr auto BUNDLE_PRELOADNAME = "~";
    static constexpr auto ASSETURL_ICON = "icon/";
    static constexpr auto COPY_CHAPTER = "town/ui/copymap";
    static constexpr auto MISSION_NPC = "town/ui/ui";
    static constexpr auto MAID = "town/ui/ui";
    static constexpr auto SCENE = "town/ui/ui";
    static constexpr auto TOWN_UI = "town/ui/ui";
    static constexpr auto ASSETURL_VIEW = "town/ui/ui";
    static constexpr auto ASSETURL_TITLE = "town/ui/ui";
    static constexpr auto MAID_TEMPLET = "town/ui/ui";
    static constexpr auto NOTICEACT_PIC = "town/notice";
    static constexpr auto ASSETURL_FIGHT = "fight/";
    static constexpr auto ASSETURL_PERSON = "town/ui/person";
    static constexpr auto ASSETURL_PERSONENEMY = "town/ui/personenemy";
    static constexpr auto ASSETURL_PERSONWALK = "town/personwalk";
    static constexpr auto ASSETURL_SPINE_DRESS = "spine/dress/";
    static constexpr auto ASSETURL_RIDING = "mounts/";
    static constexpr auto AUDIO_HERO = "audio/role";
    static constexpr auto AUDIO_TEACH = "audio/teach";
    static constexpr auto AUDIO_WEAKTIP = "audio/weaktip";
    static constexpr auto FIGHT_EFF = "fight/eff";
    static constexpr auto FIGHT_BUFF = "fight/eff";
    static constexpr auto BATTLE_ROLE = "battle/roles";
    static constexpr auto BATTLE_ROLEDATA = "battle/data/player";
    static constexpr auto BATTLE_ENEMY = "battle/enemys";
    static constexpr auto BATTLE_NEWENEMYTIP = "battle/newenemytip";
    static constexpr auto BATTLE_AOYI = "battle/aoyi";
    static constexpr auto BATTLE_AI = "battle/ai";
    static constexpr auto FIGHT_ENEMY = "fight/role";
    static constexpr auto FIGHT_MOUNT = "fight/role";
    static constexpr auto FIGHT_BOSS = "fight/role";
    static constexpr auto FIGHT_SCENEGOODS = "fight/role";
    static constexpr auto FIGHT_AOYI_ANIMATION = "fight/aoyianimation";
    static constexpr auto FIGHT_APPEAR_AN = "fight/appear_an";
    static constexpr auto BATTLE_SCENE = "battle/scenes";
    static constexpr auto BATTLE_DATA = "battle/chapters";
    static constexpr auto BATTLE_SKILLDATA = "battle/skills";
    static constexpr auto BATTLE_MINIMAPS = "sprites/minimaps";
    static constexpr auto MOVIES = "skillmovies";

    // Asset names and requests
    static constexpr auto ASSETOstrelHTBN = "hTB";
    static constexpr auto ASSETOstrelHTSN = "hTS";
    static constexpr auto ASSETRE_0 = "0";
    static constexpr auto ASSETRE_1 = "1";
    static constexpr auto ASSETRE_MOUNT = "mount";
    static constexpr auto ASSETRE_DRESS = "dress";
    static constexpr auto ASSETRE_INIT = "initAsset";
    static constexpr auto ASSETRE_MAINUI = "main_ui";
    static constexpr auto ASSETRE_BATTLEASSET = "battleasset";
    static constexpr auto ASSETRE_PLOT = "plot";
    static constexpr auto ASSETRE_SPRITES = "sprites";
    static constexpr auto ASSETRE_QUESTUNUNLOAD = "ununload";
    static constexpr auto ASSETRE_SERVER_QUEST0 = "server_0";
    static constexpr auto ASSETRE_SERVER_QUESTDRESS = "server_dress";
    static constexpr auto ASSETRE_SERVER_QUESTINIT = "server_initAsset";
    static constexpr auto ASSETRE_SERVER_QUESTBATTLEASSET = "server_battleasset";
    static constexpr auto ASSETRE_SERVER_QUESTMOUNT = "server_mount";
    static constexpr auto ASSETRE_SERVER_QUESTUNUNLOAD = "server_ununload";
    static constexpr auto ASSETRE_NET_BATTLEASSET = "net_battleasset";
    static constexpr auto ASSETSCENEOPENING = "Stage_Opening";
    static constexpr auto ASSETINGAMEUI = "InGameUI";
    static constexpr auto ASSETINGAMEUINET = "InGameUI_Net";
    static constexpr auto ASSETINGAMEUIARENA = "InGameUI_Arena";
    static constexpr auto ASSETGAMESETTING = "GameSetting";
    static constexpr auto ASSETGAMESETTINGCOMMON = "GameSetting_Common";
    static constexpr auto ASSETGAMESETTINGFREE = "GameSetting_Free";
    static constexpr auto ASSETGAMESETTINGNETPVE = "GameSetting_NetPve";
    static constexpr auto SCENEPVP = "Stage_PVP";
    static constexpr auto SCENEPVPGUILD = "Scene_Fight_pk";
    static constexpr auto ARENACHAPTER = "Chapter_Arena";
    static constexpr auto REWARDCHAPTER = "Chapter_Reward";
    static constexpr auto RUMQ_DIEDHELPERCONTROLLER = "battle/pve_diedhelpercontroller|PVE_DiedHelperController";

    // Built-in resources
    static constexpr auto RESOURCES_TEXTURE_LOADING_PATH = "Textures/Loading/";
    static constexpr auto RESOURCES_TIMER_GLOBAL = "Templets/TimerGlobal";
    static constexpr auto RESOURCES_FUNCMODULE_TIPPANEL = "Templets/FuncModule/tipPanel";
    static constexpr auto RESOURCES_LOADER = "Templets/Loader";
    static constexpr auto RESOURCES_LOADER_UI = "Templets/LoaderUI";
    static constexpr auto RESOURCES_UPDATE_TESTING_STREAMING_ASSET_UI = "Templets/UpdateTesting/UpdateTestingStreamingAssetUI";
    static constexpr auto RESOURCES_UPDATE_TESTING_NET_ASSET_UI = "Templets/UpdateTesting/UpdateTestingNetAssetUI";
    static constexpr auto RESOURCES_TIP_LANGUAGE_COVER = "Templets/AssetBundleResources/TipLanguage_Cover";
    static constexpr auto RESOURCES_TIPSIMPLE = "Templets/AssetBundleResources/TipSimple";
    static constexpr auto RESOURCES_TIPDIALOGTOP = "Templets/AssetBundleResources/TipDialogTop";
    static constexpr auto RESOURCES_TIPDIALOG = "Templets/AssetBundleResources/TipDialog";
    static constexpr auto RESOURCES_TIPSYS = "Templets/AssetBundleResources/TipSys";
    static constexpr auto RESOURCESNAMESSPR = "Sprites/Names/";
    static constexpr auto RESOURCESNAMESTEX = "Textures/Names/";

    // Audio buses and kinds of music
    static constexpr auto SoundhallBusUI = "UI";
    static constexpr auto SoundhallBusFX = "FX";
    static constexpr auto SoundhallBusFX_HIT = "FX_Hit";
    static constexpr auto SoundhallBusBG = "BG";
    static constexpr auto SoundhallBusD_2D = "D_2D";
    static constexpr auto SoundhallBusD_3D = "D_3D";
    static constexpr auto BGSTYPEBATTLE = "BGSType_Battle";
    static constexpr auto BGSTYPETOWN = "BGSType_Town";

    // Preferences of this device
    static constexpr auto PLAYERPREFS_BATTLELOCKVIEW = "playerprefs_0";
    static constexpr auto PLAYERPREFS_BATTLEATTACKROTATE = "playerprefs_1";
    static constexpr auto PLAYERPREFS_ISGODLIGHT = "playerprefs_2";
    static constexpr auto PLAYERPREFS_MOTIONBLUR = "playerprefs_3";
    static constexpr auto PLAYERPREFS_DEPTHFIELD = "playerprefs_4";
    static constexpr auto PLAYERPREFS_FLOODLIGHT = "playerprefs_5";
    static constexpr auto PLAYERPREFS_ANTIALIASING = "playerprefs_6";
    static constexpr auto PLAYERPREFS_RESOLUTION = "playerprefs_7";
    static constexpr auto PLAYERPREFS_WINDOW = "playerprefs_8";
    static constexpr auto PLAYERPREFS_SOUNDVOLUME = "playerprefs_9";
    static constexpr auto PLAYERPREFS_MUSICVOLUME = "playerprefs_10";
    static constexpr auto PLAYERPREFS_AUTOLOCK = "playerprefs_11";
    static constexpr auto PLAYERPREFS_SWITCHHDR = "playerprefs_12";
    static constexpr auto PLAYERPREFS_AUTOAIMODE = "playerprefs_13";
    static constexpr auto PLAYERPREFS_SCENEQUALITY = "playerprefs_14";
    static constexpr auto PLAYERPREFS_BUNDLEINIT = "playerprefs_15";
    static constexpr auto PLAYERPREFS_ISFOG = "playerprefs_16";

    // Moves and states of animators
    static constexpr auto MOVEROLL = "Roll";
    static constexpr auto MOVEFORCE = "Force";
    static constexpr auto MoveAttackStartsWith = "Attack";
    static constexpr auto MoveSkillStartsWith = "Skill";
    static constexpr auto MOVEWSKILLSTARTSWITH = "W_Skill";
    static constexpr auto MOVEWEAPONSKILL = "W_Skill";
    static constexpr auto MoveRollStartsWith = "Roll";
    static constexpr auto MoveWeaponSkillStartsWith = "Weapon";
    static constexpr auto SKILLAOYIREADY = "AoYiReady";
    static constexpr auto SKILLAOYI = "AoYi";
    static constexpr auto MCGRAVITYWEIGHT = "GW";
    static constexpr auto MCSPEED = "Speed";
    static constexpr auto Stauts = "run";
    static constexpr auto HX = "Idle";
    static constexpr auto HX2 = "Idle2";
    static constexpr auto HX3 = "Idle3";
    static constexpr auto RUN = "Run";
    static constexpr auto HURT = "Hit1";
    static constexpr auto HURT2 = "Hit2";
    static constexpr auto HURT3 = "Hit2";
    static constexpr auto AirHit1 = "AirHit1";
    static constexpr auto AirHit2 = "AirHit2";
    static constexpr auto AirHit3 = "AirHit2";
    static constexpr auto Show = "Show";
    static constexpr auto MoveDown = "MoveDown";
    static constexpr auto MoveUp = "MoveUp";
    static constexpr auto Rota = "Rota";
    static constexpr auto Stand = "Stand";
    static constexpr auto Squat = "Squat";
    static constexpr auto KnockDown1 = "KnockDown1";
    static constexpr auto KnockDown2 = "KnockDown2";
    static constexpr auto KnockDown3 = "KnockDown2";
    static constexpr auto KnockBack1 = "KnockBack1";
    static constexpr auto KnockBack2 = "KnockBack2";
    static constexpr auto KnockBack3 = "KnockBack2";
    static constexpr auto StandUp1 = "StandUp1";
    static constexpr auto StandUp2 = "StandUp2";
    static constexpr auto StandUp3 = "StandUp2";
    static constexpr auto Fall1 = "Fall1";
    static constexpr auto Fall2 = "Fall2";
    static constexpr auto Fall3 = "Fall3";
    static constexpr auto FallDown1 = "FallDown1";
    static constexpr auto FallDown2 = "FallDown2";
    static constexpr auto FallDown3 = "FallDown2";
    static constexpr auto UP = "up";
    static constexpr auto BACK = "Back";
    static constexpr auto Attack1 = "Attack1";
    static constexpr auto Attack2 = "Attack2";
    static constexpr auto Attack3 = "Attack3";
    static constexpr auto Attack4 = "Attack4";
    static constexpr auto Attack5 = "Attack5";
    static constexpr auto AttackCounter = "AttackCounter";
    static constexpr auto SKILL1 = "Skill1";
    static constexpr auto SKILL2 = "Skill2";
    static constexpr auto SKILL3 = "Skill3";
    static constexpr auto SKILL4 = "Skill4";
    static constexpr auto SKILL5 = "Skill5";
    static constexpr auto SKILL6 = "Skill6";
    static constexpr auto SKILL7 = "Skill7";
    static constexpr auto SKILL8 = "Skill8";
    static constexpr auto SKILL9 = "Skill9";
    static constexpr auto SKILL10 = "Skill10";
    static constexpr auto SKILL20 = "Skill20";
    static constexpr auto SKILL30 = "Skill30";
    static constexpr auto AO_YI = "Aoyi";
    static constexpr auto RUSH = "Rush";
    static constexpr auto FACELEFT = "left";
    static constexpr auto FACERIGHT = "right";
    static constexpr auto RESERVE = "Attack_Reserve1";
    static constexpr auto RESERVE2 = "Attack_Reserve2";
    static constexpr auto RESERVE_SHOOT = "Attack_Shoot";
    static constexpr auto RESERVE_SHOOT2 = "Attack_Shoot1";
    static constexpr auto DIED = "Died";
    static constexpr auto START = "Start";
    static constexpr auto WIN = "Win";
    static constexpr auto LOSE = "Lose";
    static constexpr auto CHANGE = "Change";
    static constexpr auto MOUNT = "Mount";

    // Kinds of fighters, careers (1 to 4), trees of behaviour, and other constants
    static constexpr auto Enemy = "enemy";
    static constexpr auto Role = "Role";
    static constexpr auto ChestEnmey = "chestEnmey";
    static constexpr auto Ride = "ride";
    static constexpr int32_t SWOEDMAN = 1;
    static constexpr int32_t SHOOTER = 2;
    static constexpr int32_t MASTER = 3;
    static constexpr int32_t RAIRY = 4;
    static constexpr int32_t SECEBGOODS = 11;
    static constexpr int32_t TRAP = 12;
    static constexpr auto AI_PLAYERAUTOHEAD = "Player";
    static constexpr int32_t AI_PLAYERAUTOMAX = 3;
    static constexpr auto AI_FRIEND = "3001";
    static constexpr auto AI_OPPONENT = "2000";
    static constexpr auto MINMAP_PLAYER = "player";
    static constexpr auto MINMAP_FRIEND = "friend";
    static constexpr auto CLONEENDSTR = "(Clone)";
    static constexpr float DESTROY_R = 0.2f;
    static constexpr float DESTROY2_R = 4.0f;
    static constexpr int32_t FORMULABATTLECRIT = 12;
    static constexpr int32_t FORMULABATTLEDAMAGE1 = 13;
    static constexpr int32_t FORMULABATTLEDAMAGE2 = 14;
    // Properties of a room by which players search for one. Their meaning depends on the lobby.
    static constexpr auto C0 = "C0";
    static constexpr auto C1 = "C1";
    static constexpr auto C2 = "C2";
    static constexpr auto C3 = "C3";

    // Texts and conversations
    static constexpr auto MILITARYRANKZHONGJIANG = "中将";
    static constexpr auto MILITARYRANKFUJIANG = "副将";
    static constexpr auto CONVERSATIONBASEDIALOGUE = "Base_Dialogue";
    static constexpr auto CONVERSATIONJZ = "进军";
    static constexpr auto CONVERSATIONSZJ = "杀中将";
    static constexpr auto CONVERSATIONGXMJ = "感谢盟军";
    static constexpr auto BARKGROUP_BARK_INGAME_UI = "Bark_Ingame_UI";
    static constexpr auto OVERRIDEORBITRIGANCHOR = "overrideOrbitRigAnchor";
    static constexpr auto TEAMBOSSCHANGEHEROTIME = "TeamBossChangeTime";

    // Battles in network rooms
    static constexpr auto NET_NETCHARACTER_AUTOSETCHARACTERINFO = "p1";
    static constexpr auto MASTERUID = "-99999"; // the user id of battle servers
    static constexpr auto EXPECTEDINVALIDUID = "-1";
    static constexpr int32_t NETROOMMASTERVIEWID = 666;
    static constexpr int32_t NETNetworkManager = 999;
    static constexpr int32_t NETINGAMEMANAGERVIEWID = 998;
    static constexpr int32_t NETINGAMEUIVIEWID = 997;
    static constexpr int32_t NETINGAMECAMERAVIEWID = 996;
    static constexpr int32_t NETINGAMEBATTLEDATAVIEWID = 900;
    static constexpr int32_t NETINGAMEDIALOGUEVIEWID = 994;
    static constexpr int32_t NETSOUNDMANAGER = 993;
    static constexpr int32_t NETEFFECTMANAGER = 992;
    static constexpr auto NETROOMWAYTYPE_PVE = "PvE";
    static constexpr auto NETROOMWAYTYPE_PVP = "PvP";
    static constexpr auto NETROOMWAYTYPE_1V1 = "1v1";
    static constexpr auto NETROOMWAYTYPE_1V1_3P = "1v1_3P";
    static constexpr auto NETROOMWAYTYPE_3V3 = "3v3";
    static constexpr auto NETROOMWAYTYPE_5V5 = "5v5";
    static constexpr auto NETROOMWAYTYPE_GUILDFIGHT = "GuildFight";
    // Properties of a room, which only its master sets.
    static constexpr auto NETROOMWAYTYPE = "nr1"; // the kind of battle: one of the NETROOMWAYTYPE_... above
    static constexpr auto NETROOMMAPID = "nr2"; // unused, like the next three
    static constexpr auto NETROOMSTATE = "nr3";
    static constexpr auto NETROOMPASSWORD = "nr4";
    static constexpr auto NetRoomMASTERPING = "nr5";
    static constexpr auto NETROOMINGAMEVIEWID = "nr6"; // always empty; unused
    static constexpr auto NETROOMPLAYERS = "nr7"; // the heroes of all players, with the numbers of their network views; see NetRoomPlayers
    static constexpr auto NETROOMSCENEDATA = "nr8"; // the id of the team boss, or the chapter
    static constexpr auto NETROOMBATTLESCENE = "nr9"; // name of the battle's scene
    static constexpr auto NetRoomCampScore1 = "nr10"; // how many more deaths the first camp can have before it loses the guild war
    static constexpr auto NetRoomCampScore2 = "nr11"; // the same for the second camp
    static constexpr auto NETROOMTYPE = "nr12"; // number of players on each side, or in rooms for a team boss the scene
    static constexpr auto NETROOMGAMESTATE = "nr13"; // 0 during the battle, -1 after it
    static constexpr auto NETROOMWINNER = "nr14"; // numbers of the players who won
    static constexpr auto NETOLDROOMNAME = "nr15"; // property of a player; always empty, unused
    static constexpr auto NETROOMLOSSER = "nr16"; // numbers of the players who lost
    static constexpr auto NETROOMPLAYERINFO = "nr17"; // what lists of rooms show of each player, separated by commas
    static constexpr auto NETROOMOTHERPLAYERS = "nr18"; // always empty; unused
    static constexpr auto NETROOMMASTERUID = "nr19"; // always 0; unused
    // Properties of a player. Each client sets a "flag" when it has reached that point, and waits until all others have set theirs; see
    // M_Utility::WaitWhileRoomnetPlayer.
    static constexpr auto NETPLAYERUID = "np1"; // user id
    static constexpr auto NETPLAYERNAME = "np2";
    static constexpr auto NETPLAYERHERONAME = "np3"; // names of the heroes who fight
    static constexpr auto NETPLAYERISCOMPUTER = "np4"; // whether this is a robot, whose hero the room's master controls
    static constexpr auto NETPLAYERCAMP = "np5"; // 0 or 1; -1 for the battle server
    static constexpr auto NETPLAYERPLAYERS = "np6"; // templates of the heroes who fight
    static constexpr auto NETPLAYERDRESS = "np7"; // the heroes' costumes
    static constexpr auto NETPLAYERICON = "np8"; // picture of the player's head
    static constexpr auto NETPLAYERLV = "np9"; // level, as text
    static constexpr auto NETPLAYERPOWER = "np10"; // fight power of the main hero, as text
    static constexpr auto NETPLAYERPID = "np11"; // the main hero's `pid`; in the high ladder a list for all three heroes, like the next two
    static constexpr auto NETPLAYERGROW = "np12"; // the main hero's `grow`
    static constexpr auto NETPLAYERUPGRADE = "np13"; // the main hero's `upgrade`
    static constexpr auto NETPLAYERGUILDID = "np14";
    static constexpr auto NETPLAYERGUILDINFO = "np15"; // the guild's name, icon, border and background, joined by commas
    static constexpr auto NETPLAYERREADYTOBEGINTEAMBOSS = "np16"; // flag: has received the leader's message that the battle begins
    static constexpr auto NETPLAYERISINITREADY = "np17"; // flag: has loaded a match between players
    static constexpr auto NETPLAYERALLREADYLOAD = "np18"; // flag: has loaded a battle against a boss
    static constexpr auto NETPLAYERPOSITION = "np19"; // place within the camp, beginning with 1
    static constexpr auto NETPLAYERHEROID = "np20"; // ids of the heroes who fight, in `base_pet`
    static constexpr auto NETPLAYERCURRENTPLAYERVIEWID = "np21"; // unused
    static constexpr auto NETPLAYERISINCOUNTDOWN = "np22"; // flag: ready for the countdown, or for the next round
    static constexpr auto NETPLAYERISEXITCOUNTDOWN = "np23"; // flag: the fight has begun on this client
    static constexpr auto NETPLAYERISPLAYERENDMOVE = "np24"; // flag: the end of the last round was shown
    static constexpr auto NETPLAYERORDER = "np25"; // unused
    static constexpr auto NETPLAYERLOADPROGRESS = "np26"; // progress of loading the battle, from 0 to 1
    static constexpr auto NETPLAYERPING = "np27"; // delay to the room server, in milliseconds
    static constexpr auto NETPLAYERGETNETALLINFO = "np28"; // flag: has received the heroes of all other players
    static constexpr auto NETPLAYER_WAITSERVERINITPLAYER = "np29"; // flag that only the room's master sets: all heroes are ready
    static constexpr auto NETPLAYER_ATTACKROTATETOTARGET = "np30"; // whether heroes turn to their target when they attack
    // Properties of a room, each followed by "_" and the number of a player: how often that player can still revive for free, and how often
    // they have paid for it.
    static constexpr auto NETPLAYERFREERELIVETIMES = "np31";
    static constexpr auto NETPLAYERNOFREERELIVETIMES = "np32";
    static constexpr auto RumqRPC_SynchronizationProperties = "RumqRPC_SynchronizationProperties";
    static constexpr auto RumqRPC_OnEventCall = "RumqRPC_OnEventCall";
};
