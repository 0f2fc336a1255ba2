#pragma once

#include <cstdint>
#include <string>

/// A material that strengthens a piece of equipment: another piece, or an item made for this purpose.
class IEquipStrengthenable {
public:
    enum Kind : int32_t { Piece, Item };

    virtual ~IEquipStrengthenable() = default;
    /// Returns the id with which requests name the material.
    virtual int32_t EquipableId() const = 0;
    virtual bool IsCanSthrengthen() const = 0;
    /// Returns the experience that the material gives. For a piece of equipment, see EquipStrengthenBaseExp.
    virtual int32_t EquipStrengthenExp() const = 0;
    /// Returns the part of the body for which the material is made.
    virtual int32_t EquipStrengthenPartType() const = 0;
    /// Returns the factor for the experience if the strengthened piece is for the same part of the body.
    virtual float EquipStrengthenPartExpEx() const = 0;
    /// Returns the experience that a piece of equipment gives when it is used up.
    virtual int32_t EquipStrengthenBaseExp() const = 0;
    virtual Kind EquipStrengthenType() const = 0;
    /// Returns whether this and `other` are for the same part of the body.
    virtual bool IsEquipStrengthenTypeSame(const IEquipStrengthenable& other) const = 0;
};

/// Things in the bag that can be sold.
class ISell {
public:
    virtual ~ISell() = default;
    virtual std::string price() const = 0;
    /// Returns the text with which the request to sell names the thing, such as "e_12".
    virtual std::string sellValue() const = 0;
};
