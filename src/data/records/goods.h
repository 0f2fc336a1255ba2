#pragma once

#include <cstdint>
#include <string>

/// What can be fed to a piece of equipment to strengthen it: another piece, or an item made for it.
class IEquipStrengthenable {
public:
    enum Kind : int32_t { Piece, Item };

    virtual ~IEquipStrengthenable() = default;
    /// How requests name it.
    virtual int32_t EquipableId() const = 0;
    virtual bool IsCanSthrengthen() const = 0;
    virtual int32_t EquipStrengthenExp() const = 0;
    /// The part of the body it is for.
    virtual int32_t EquipStrengthenPartType() const = 0;
    /// The factor for a piece of that part.
    virtual float EquipStrengthenPartExpEx() const = 0;
    virtual int32_t EquipStrengthenBaseExp() const = 0;
    virtual Kind EquipStrengthenType() const = 0;
    virtual bool IsEquipStrengthenTypeSame(const IEquipStrengthenable& other) const = 0;
};

/// What the bag can sell.
class ISell {
public:
    virtual ~ISell() = default;
    virtual std::string price() const = 0;
    /// How the request names it: "e_12".
    virtual std::string sellValue() const = 0;
};
