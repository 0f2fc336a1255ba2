#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

struct User_pet;

/// The names of the models that a figure wears, one for each part of the body. If a name is empty, that part has the figure's own look.
class DressTable {
public:
    enum Part : int32_t { Head = 1, Body, Back, Weapon };

    std::string& operator[](int32_t part) { return names_.at(part - 1); }
    const std::string& operator[](int32_t part) const { return names_.at(part - 1); }
    bool operator==(const DressTable&) const = default;
    bool empty() const { return *this == DressTable(); }

    /// Reads a list of names such as "Hat1,Coat1,Wings1,11,Blade1", which is how clients tell each other what a figure wears. The fourth is
    /// the held weapon, the fifth its costume. Missing names are empty, and so are all if the text is "0".
    static DressTable Read(std::string_view text);
    /// Returns the costumes and the weapon of a main role. For other heroes the table is empty.
    static DressTable Of(const User_pet& hero);

    /// The weapon in the figure's hand. The costume for the part Weapon only changes what this weapon looks like.
    std::string held;

private:
    std::array<std::string, 4> names_;
};
