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
    for (size_t i = 0; i < 6; ++i)
        beginning.insert(beginning.end(), { notes[i].length, notes[i + 1].key - notes[i].key });
    return beginning;
}

}

/// Checks that a beginner could sing each melody, and that it fits its chords and comes home.
TEST(Tunes, CanBeSung)
{
    for (const Tune& tune : AllTunes()) {
        EXPECT_EQ(tune.figure.size(), size_t(tune.perBar)) << tune.name;
        EXPECT_TRUE(tune.drums.empty() || tune.drums.size() == size_t(tune.perBar)) << tune.name;
        for (const auto& [name, part] : tune.parts) {
            SCOPED_TRACE(tune.name + ' ' + name);
            EXPECT_EQ(part.length, 8 * tune.perBar);
            EXPECT_EQ(part.notes.back().key % 12, part.ChordAt(part.length - 1).tones[0]) << "it doesn't come home";
            EXPECT_EQ(part.notes.back().key % 12, tune.ground) << "it doesn't come home";
            const auto [low, high] = std::ranges::minmax(part.notes, {}, &Note::key);
            EXPECT_LE(high.key - low.key, 17);
            EXPECT_LE(std::ranges::count(part.notes, high.key, &Note::key), 3) << "it has no highest point";
            for (size_t i = 0; i < part.notes.size(); ++i) {
                const Note& note = part.notes[i];
                const int bar = note.at / tune.perBar + 1;
                if (note.length > 2 || note.at % tune.perBar == 0)
                    EXPECT_TRUE(part.ChordAt(note.at).Has(note.key)) << "a note outside its chord, in bar " << bar;
                if (i > 0)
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
        written.insert(tune.name + ".ogg");
    for (const auto& file : std::filesystem::directory_iterator("src/boot/content/music"))
        recorded.insert(file.path().filename());
    EXPECT_EQ(recorded, written);
}
