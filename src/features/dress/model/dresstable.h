#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

struct User_pet;

/// The names of the models that a person wears, by part. An empty name stands for the person's own look.
class DressTable {
public:
    enum Part : int32_t { Head = 1, Body, Back, Weapon };

    std::string& operator[](int32_t part) { return names_.at(part - 1); }
    const std::string& operator[](int32_t part) const { return names_.at(part - 1); }
    bool operator==(const DressTable&) const = default;
    bool empty() const { return *this == DressTable(); }

    /// Reads names with commas between them: "Hat1,Coat1". Missing ones are empty, and so are all of "0".
    static DressTable Read(std::string_view text);
    /// What a hero wears: the costumes of a main role and its weapon.
    static DressTable Of(const User_pet& hero);

    /// The weapon in its hand. The costume of part 4 changes only how that weapon looks.
    std::string held;

private:
    std::array<std::string, 4> names_;
};
