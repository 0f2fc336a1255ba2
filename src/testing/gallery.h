#pragma once

#include "testing/tour.h"

/// Plays all tours, and draws every screen that they reach at the moment when it shows the most. An index page shows the pictures side by
/// side, and says why other screens have none: nothing names them, or no tour opens them yet.
class Gallery {
public:
    /// Creates the folder if it is missing. `settings` determines the language and the size of the screen for the tours.
    Gallery(std::filesystem::path folder, Tour::Settings settings);

    /// Plays all tours. Returns what is wrong: faults of screens, errors of tours, and screens that something names but no tour
    /// reaches.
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
    std::string tour_, step_; // the tour and the step that are being played
    std::set<std::string> faults_;
    std::map<std::string, Entry> entries_;
};
