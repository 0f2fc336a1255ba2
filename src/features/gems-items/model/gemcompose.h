#pragma once

#include "platform/ref.h"

#include <string>
#include <string_view>
#include <vector>

/// The place of a gem that is to be composed or fused. Screens pass it to each other as a text.
struct GemSource {
    enum From : uint8_t {
        None, // "-1": an empty slot
        Bag, // "b:40101": a gem in the bag
        Equip, // "e_12:40101": a gem in a socket of the piece of equipment with the record id 12
        Hero // "p_1002#1#0:40101": a gem that belongs to a hero, with the god's slot and the hole
    };

    /// Reads where a gem is: in equipment ("e_ID:GEM"), in a hero ("p_ID#GODINDEX#INDEX:GEM") or in the bag.
    static GemSource Read(std::string_view text);
    std::string Write() const;

    From from = None;
    int32_t gid = -1;
    int32_t owner = 0; // the record id of the piece of equipment, or the hero's id
    int32_t godIndex = 0, index = 0;
};

/// The gems with which a page of the composing screen is opened, as texts of GemSource.
struct EquipStoneComposeOpenVo {
    std::vector<std::string> listID;
};

enum class EquipStonesComposeOpenType : int32_t { COMPOSE, FUSHION };

struct EquipStonesComposeVo {
    EquipStonesComposeOpenType openType = EquipStonesComposeOpenType::COMPOSE;
    Ptr<EquipStoneComposeOpenVo> data; // null to open the page without gems
};

/// The data of the screen "EquipStonesCompose": a queue of pages. Each time the screen is drawn, it shows the next one.
class EquipStonesComposeListVo {
public:
    void AddData(EquipStonesComposeOpenType openType, Ptr<EquipStoneComposeOpenVo> data)
    {
        listData.push_back({ openType, std::move(data) });
    }
    /// Removes the first page from the queue and returns it. If the queue is empty, returns the page for composing, without gems.
    EquipStonesComposeVo GetCurrentData();

    std::vector<EquipStonesComposeVo> listData;
};
