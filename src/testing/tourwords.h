#pragma once

#include "platform/any.h"
#include "testing/tour.h"

#include <functional>
#include <string>
#include <vector>

namespace tour {

class Run;

/// What stands behind a word in its line.
struct Args : std::vector<std::string> {
    using std::vector<std::string>::vector;
    Args(std::vector<std::string> words)
        : std::vector<std::string>(std::move(words))
    {
    }

    /// The argument at that place, or `usual` where the line is shorter.
    std::string Text(size_t index, const std::string& usual = "") const { return index < size() ? (*this)[index] : usual; }
    /// The same as a number. Anything else throws.
    double Number(size_t index, double usual = 0) const;
};

/// One word of the language that tours are written in.
struct Word {
    /// The word, then its arguments: "wait VIEW [SECONDS]". Those in brackets may be missing, and "..." stands for any number.
    std::string usage;
    /// What it does, for `./play --words`.
    std::string help;
    /// Throws when the tour must fail, and says what there was instead.
    std::function<void(Run& run, const Args& args)> act;

    /// The least and the largest number of arguments.
    std::pair<size_t, size_t> Arguments() const;
};

/// Registers words from any folder. A feature keeps its own in a file of its `tests` folder, such as tests/tourwords.cpp:
///
///     #include "testing/run.h"
///
///     static const tour::Words words {
///         { "feed PET [TIMES]", "feeds a pet by the real request", [](tour::Run& run, const tour::Args& args) {
///              for (int i = 0; i < args.Number(1, 1); ++i)
///                  run.Click("btnFeed");
///          } },
///         { "until full [SECONDS]", "waits until no pet is hungry", [](tour::Run& run, const tour::Args& args) {
///              run.Until([] { return Hungry() == 0; }, args.Number(1, 60), [] { return fmt::format("{} are hungry", Hungry()); });
///          } },
///     };
///
/// A word that is registered twice stops the program at its start.
struct Words {
    Words(std::initializer_list<Word> words);
};

/// Registers a kind of data that a screen can be opened with. `find` gets the id and returns an empty value when there is none:
///
///     static const tour::Kind pets("pet", [](const std::string& id) -> Any { return DataPort::pet->Get(values::ParseInt(id)); });
///
/// A tour then writes `open PetInfo pet 1001`.
struct Kind {
    Kind(std::string name, std::function<Any(const std::string& id)> find);
};

/// All registered words by name, and a line for each, for people.
const std::map<std::string, Word, std::less<>>& AllWords();
std::string Manual();

/// The data that the end of a line names: nothing, `3` (a number), `gold:500` (a text), or a kind and an id: `item 1012`.
Any DataOf(const Args& args, size_t from);

/// Reads one line: words between blanks. One with blanks stands in quotation marks; a JSON object is one word. "#" begins a remark.
std::vector<std::string> ReadLine(std::string_view line);

}
