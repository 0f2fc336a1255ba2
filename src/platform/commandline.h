#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

/// Reads the options of a program:
///
///     CommandLine line;
///     line.Switch("--fresh", isFresh).Number("--width", width, 640, 4096).Path("--folder", folder);
///     line.Read({ words + 1, words + count });
///
/// An unknown option, or one whose value is missing or wrong, throws std::invalid_argument with a sentence for the user.
class CommandLine {
public:
    CommandLine& Switch(std::string name, bool& isOn);
    CommandLine& Text(std::string name, std::string& value);
    /// Adds an option whose value must be one of these words.
    CommandLine& Choice(std::string name, std::string& value, std::vector<std::string> words);
    CommandLine& Number(std::string name, float& value, float least, float most);
    /// Adds an option for a path, which is made absolute. A relative path counts from the folder in which the program was started.
    CommandLine& Path(std::string name, std::filesystem::path& value);

    using Words = std::vector<std::string>;
    /// Reads all options. Throws if there is a word that isn't one of them.
    void Read(const Words& words) const;
    /// Reads the options that were added here, and returns all other words.
    Words ReadKnown(const Words& words) const;

private:
    struct Option {
        std::string name;
        bool hasValue = true;
        std::function<void(const std::string& value)> take;
    };
    CommandLine& Add(std::string name, std::function<void(const std::string&)> take);

    std::vector<Option> options_;
};
