#pragma once

/// Names of asset packs by their purpose. Several names can mean the same pack; those that end with "/" are the beginning of several packs'
/// names.
struct AssetBundleConst {
    static constexpr auto ASSETURL_ICON = "icon/";

    static constexpr auto TOWN_UI = "town/ui/ui";
    static constexpr auto COPY_CHAPTER = TOWN_UI, MISSION_NPC = TOWN_UI, MAID = TOWN_UI, SCENE = TOWN_UI;
    static constexpr auto ASSETURL_VIEW = TOWN_UI, ASSETURL_RIDING = TOWN_UI, ASSETURL_TITLE = TOWN_UI;
    static constexpr auto AUDIO_SCENE = "town/audio";
    static constexpr auto NOTICEACT_PIC = "town/notice";
    static constexpr auto ASSETURL_PERSON = "town/person";
    static constexpr auto ASSETURL_PERSONWALK = "town/personwalk";
    static constexpr auto MAID_TEMPLET = "town/personmaid";
    static constexpr auto ASSETURL_SPINE_DRESS = "spine/dress/";
    static constexpr auto AUDIO_TEACH = "audio/teach";
    static constexpr auto AUDIO_WEAKTIP = "audio/weaktip";

    static constexpr auto ASSETURL_FIGHT = "fight/";
    static constexpr auto FIGHT_UI = "fight/ui";
    static constexpr auto FIGHT_EFF = "fight/eff", FIGHT_BUFF = FIGHT_EFF;
    static constexpr auto FIGHT_PET = "fight/role", FIGHT_ENEMY = FIGHT_PET, FIGHT_MOUNT = FIGHT_PET;
    static constexpr auto FIGHT_BOSS = FIGHT_PET, FIGHT_SCENEGOODS = FIGHT_PET;
    static constexpr auto FIGHT_AOYI_ANIMATION = "fight/aoyianimation";
    static constexpr auto FIGHT_APPEAR_AN = "fight/appear_an";
    static constexpr auto FIGHT_SCENE = "fight/scene";
    static constexpr auto FIGHT_DATA = "fight/data";
    static constexpr auto FIGHT_ROLEREF = "fight/roleref";
    static constexpr auto FIGHT_ENEMYREF = "fight/enemyref";
    static constexpr auto FIGHT_STORY = "fight/story";

    static constexpr auto COMMON_EFF = "common/eff";
    static constexpr auto COMMON_UI = "common/ui";
    static constexpr auto COMMON_ROLEREF = "common/roleref";
};

/// Names of pack groups that several screens load.
struct PoolConst {
    static constexpr auto NOTICEACT_PIC = "noticeact_pic"; // pictures for the activity notices
};
