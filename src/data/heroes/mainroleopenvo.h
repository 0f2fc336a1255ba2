#pragma once

#include "platform/any.h"

#include <cstdint>
#include <vector>

/// The pages of the main role's window.
enum class MainRoleOpenType : int32_t {
    NONE = -1,
    EQUIP_BAG,
    SKILL,
    DRESS_UP,
    BAG,
    EQUIP_UPGRADE,
    EQUIP_REFINE,
    EQUIP_STONE,
    PROPERTY,
    EQUIP
};

/// One page to open there, and its argument.
struct MainRoleOpenVo {
    /// Returns one entry for each type. Missing data is empty.
    static std::vector<MainRoleOpenVo> GetOpenList(const std::vector<MainRoleOpenType>& openType, const std::vector<Any>& openData = {})
    {
        std::vector<MainRoleOpenVo> list;
        for (size_t i = 0; i < openType.size(); ++i)
            list.push_back({ i < openData.size() ? openData[i] : Any(), openType[i] });
        return list;
    }

    Any data;
    MainRoleOpenType openType = MainRoleOpenType::NONE;
};
