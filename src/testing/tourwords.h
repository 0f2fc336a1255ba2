#pragma once

#include "platform/any.h"
#include "testing/tour.h"

#include <functional>
#include <string>
#include <vector>

namespace tour {

class Run;

/// The arguments of a word, as they follow it in a line.
struct Args : std::vector<std::string> {
    using std::vector<std::string>::vector;
    Args(std::vector<std::string> words)
        : std::vector<std::string>(std::move(words))
    {
    }

    /// Returns an argument, or `usual` if the line has fewer.
    std::string Text(size_t index, const std::string& usual = "") const { return index < size() ? (*this)[index] : usual; }
    /// Returns an argument as a number, or `usual` if the line has fewer. Throws if it isn't a number.
    double Number(size_t index, double usual = 0) const;
};

/// One word of the language that tours are written in.
struct Word {
    /// The word, then its arguments: "wait VIEW [SECONDS]". Those in brackets may be missing, and "..." stands for any number.
    std::string usage;
    /// A description for `./play --words`.
    std::string help;
    /// Runs the step. Throws when the tour must fail, and says what there was instead.
    std::function<void(Run& run, const Args& args)> act;

    /// Returns the least and the largest number of arguments.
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

/// Returns all registered words by name, and a text with a line for each of them.
const std::map<std::string, Word, std::less<>>& AllWords();
/// Returns a line for each word of tours, with its arguments and what it does.
std::string Manual();

/// Returns the data that the end of a line describes: nothing, `3` (a number), `gold:500` (a text), or a kind and an id: `item 1012`.
Any DataOf(const Args& args, size_t from);

/// Splits a line into words at its blanks. A word with blanks must be in quotation marks; a JSON object is one word. "#" begins a comment.
std::vector<std::string> ReadLine(std::string_view line);

}
