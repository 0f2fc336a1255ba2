#pragma once

#include "platform/ref.h"

#include <string>
#include <string_view>
#include <vector>

/// Where a gem that is to be composed comes from. Screens pass it to each other as a text.
struct GemSource {
    enum From : uint8_t {
        None, // "-1": an empty place
        Bag, // "b:40101"
        Equip, // "e_12:40101": set into the piece with that record id
        Hero // "p_1002#1#0:40101": hero, god slot and hole
    };

    static GemSource Read(std::string_view text);
    std::string Write() const;

    From from = None;
    int32_t gid = -1;
    int32_t owner = 0; // the piece or the hero
    int32_t godIndex = 0, index = 0;
};

/// Gems that a page of the composing screen begins with.
struct EquipStoneComposeOpenVo {
    std::vector<std::string> listID;
};

enum class EquipStonesComposeOpenType : int32_t { COMPOSE, FUSHION };

struct EquipStonesComposeVo {
    EquipStonesComposeOpenType openType = EquipStonesComposeOpenType::COMPOSE;
    Ptr<EquipStoneComposeOpenVo> data; // null: without gems
};

/// The argument of "EquipStonesCompose": pages to show, one each time that the screen is drawn.
class EquipStonesComposeListVo {
public:
    void AddData(EquipStonesComposeOpenType openType, Ptr<EquipStoneComposeOpenVo> data)
    {
        listData.push_back({ openType, std::move(data) });
    }
    /// Removes the first page and returns it. Without one, that is the page for composing, without gems.
    EquipStonesComposeVo GetCurrentData();

    std::vector<EquipStonesComposeVo> listData;
};
