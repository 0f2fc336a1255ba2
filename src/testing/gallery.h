#pragma once

#include "testing/tour.h"

/// Plays all tours and draws every screen that they reach, as it looks with the most in it. An index page shows the pictures
/// side by side and tells why others have none: nothing names them, or no tour goes there yet.
class Gallery {
public:
    /// The folder is made if need be. The rest of the settings says in which language and on which sheet the tours are played.
    Gallery(std::filesystem::path folder, Tour::Settings settings);

    /// Returns what is wrong: faults of screens, errors of tours, and screens that something names but no tour reaches.
    std::vector<std::string> Draw();

private:
    struct Entry {
        std::string tour, step;
        int32_t things = 0; // texts and pictures on it
    };

    void Look(tour::Run& run);
    void WriteIndex(const std::vector<std::string>& reasons) const;

    std::filesystem::path folder_;
    Tour::Settings settings_;
    std::string tour_, step_; // that is being played
    std::set<std::string> faults_;
    std::map<std::string, Entry> entries_;
};
