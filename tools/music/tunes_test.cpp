#include "tools/music/score.h"

#include "platform/text/library.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <set>

using namespace music;

namespace {

std::vector<Tune> AllTunes() { return ReadTunes(text::ReadFile("tools/music/tunes.abc")); }

bool IsSingable(int interval)
{
    const int size = std::abs(interval);
    return (size <= 9 && size != 6) || size == 12;
}

/// What a listener knows a melody by: the lengths of its first notes, and the steps between them.
std::vector<int> BeginningOf(const Tune& tune)
{
    std::vector<int> beginning;
    const std::vector<Note>& notes = tune.parts.at('A').notes;
    for (size_t i = 0; i < std::min<size_t>(6, notes.size() - 1); ++i)
        beginning.insert(beginning.end(), { notes[i].length, notes[i + 1].key - notes[i].key });
    return beginning;
}

/// Returns whether a note fits its chord. One that doesn't is a suspension if it steps down or up into the chord.
bool Fits(const Part& part, size_t i)
{
    const Note& note = part.notes[i];
    const bool isStep = i + 1 < part.notes.size() && std::abs(part.notes[i + 1].key - note.key) <= 2;
    return part.ChordAt(note.at).Has(note.key) || (isStep && part.ChordAt(part.notes[i + 1].at).Has(part.notes[i + 1].key));
}

}

/// Checks that each player knows what to do at each time.
TEST(Tunes, CanBePlayed)
{
    for (const Tune& tune : AllTunes()) {
        SCOPED_TRACE(tune.name);
        EXPECT_EQ(tune.volume.size(), tune.order.size());
        for (const Player& player : tune.players)
            EXPECT_EQ(player.does.size(), tune.order.size()) << player.instrument;
        for (const auto& [letter, part] : tune.parts) {
            EXPECT_EQ(part.length % tune.perBar, 0) << letter;
            for (const auto& [name, pattern] : part.patterns)
                EXPECT_EQ(int(pattern.size()) % (tune.perBar / 2), 0) << letter << ' ' << name;
        }
    }
}

/// Checks that a beginner could sing each melody, and that it fits its chords and comes home at the end.
TEST(Tunes, CanBeSung)
{
    for (const Tune& tune : AllTunes()) {
        for (const auto& [name, part] : tune.parts) {
            SCOPED_TRACE(tune.name + ' ' + name);
            if (part.notes.empty() || std::islower(name))
                continue;
            if (name == tune.order.back()) {
                EXPECT_EQ(part.notes.back().key % 12, part.ChordAt(part.length - 1).tones[0]) << "it doesn't come home";
                EXPECT_EQ(part.notes.back().key % 12, tune.ground) << "it doesn't come home";
            }
            const auto [low, high] = std::ranges::minmax(part.notes, {}, &Note::key);
            EXPECT_LE(high.key - low.key, tune.isSignal ? 24 : 19);
            for (size_t i = 0; i < part.notes.size(); ++i) {
                const Note& note = part.notes[i];
                const int bar = note.at / tune.perBar + 1;
                if (note.length > 4 || note.at % tune.perBar == 0)
                    EXPECT_TRUE(Fits(part, i)) << "a note outside its chord, in bar " << bar;
                if (i > 0 && note.at % (4 * tune.perBar) != 0) // between phrases, singers breathe
                    EXPECT_TRUE(IsSingable(note.key - part.notes[i - 1].key)) << "a leap to bar " << bar;
            }
        }
    }
}

TEST(Tunes, CanBeToldApart)
{
    std::map<std::vector<int>, std::string> known;
    for (const Tune& tune : AllTunes())
        EXPECT_TRUE(known.emplace(BeginningOf(tune), tune.name).second) << tune.name << " begins like " << known[BeginningOf(tune)];
}

TEST(Tunes, AreRecorded)
{
    std::set<std::string> written, recorded;
    for (const Tune& tune : AllTunes())
        written.insert((tune.isSignal ? "signals/" : "music/") + tune.name + ".ogg");
    for (const char* folder : { "music/", "signals/" })
        for (const auto& file : std::filesystem::directory_iterator(std::string("src/boot/content/") + folder))
            recorded.insert(folder + file.path().filename().string());
    EXPECT_EQ(recorded, written);
}
