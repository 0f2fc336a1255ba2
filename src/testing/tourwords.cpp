#include "testing/tourwords.h"

#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace tour {

namespace {

/// Returns the map of registered words. It is created at the first call, since static objects of many files register here in any order.
std::map<std::string, Word, std::less<>>& Registered()
{
    static std::map<std::string, Word, std::less<>> words;
    return words;
}

/// The kinds of data with which tours can open screens.
std::map<std::string, std::function<Any(const std::string&)>, std::less<>>& Kinds()
{
    static std::map<std::string, std::function<Any(const std::string&)>, std::less<>> kinds;
    return kinds;
}

/// Returns the position after the JSON object that begins at `from`.
size_t EndOfObject(std::string_view line, size_t from)
{
    int depth = 0;
    bool isText = false;
    for (size_t at = from; at < line.size(); ++at) {
        const char letter = line[at];
        if (isText && letter == '\\')
            ++at;
        else if (letter == '"')
            isText = !isText;
        else if (!isText && (letter == '{' || letter == '}') && (depth += letter == '{' ? 1 : -1) == 0)
            return at + 1;
    }
    return line.size();
}

}

double Args::Number(size_t index, double usual) const { return index < size() ? values::ParseDouble((*this)[index]) : usual; }

std::pair<size_t, size_t> Word::Arguments() const
{
    std::pair<size_t, size_t> arguments;
    for (const std::string& argument : values::Split(usage, ' ')) {
        arguments.first += argument[0] != '[' && argument != "...";
        arguments.second += argument == "..." ? 1000 : 1;
    }
    return { arguments.first - 1, arguments.second - 1 }; // `usage` begins with the word itself, which isn't an argument
}

Words::Words(std::initializer_list<Word> words)
{
    for (const Word& word : words)
        if (const std::string name = word.usage.substr(0, word.usage.find(' ')); !Registered().emplace(name, word).second)
            throw std::logic_error(fmt::format("the tour word \"{}\" is registered twice", name));
}

Kind::Kind(std::string name, std::function<Any(const std::string&)> find)
{
    if (!Kinds().emplace(name, std::move(find)).second)
        throw std::logic_error(fmt::format("the kind \"{}\" of tours is registered twice", name));
}

const std::map<std::string, Word, std::less<>>& AllWords() { return Registered(); }

std::string Manual()
{
    std::string manual;
    for (const auto& [name, word] : Registered())
        manual += fmt::format("{:<36} {}\n", word.usage, word.help);
    return manual;
}

Any DataOf(const Args& args, size_t from)
{
    if (args.size() <= from)
        return {};
    const std::string& first = args[from];
    if (args.size() == from + 1) {
        const auto number = values::FindNumber<double>(first);
        return number ? Any(int32_t(*number)) : Any(first);
    }
    const auto kind = Kinds().find(first);
    if (kind == Kinds().end())
        throw std::runtime_error(fmt::format("there is no kind \"{}\" of data", first));
    const Any found = kind->second(args[from + 1]);
    return found ? found : throw std::runtime_error(fmt::format("there is no {} {}", first, args[from + 1]));
}

std::vector<std::string> ReadLine(std::string_view line)
{
    std::vector<std::string> words;
    for (size_t at = 0; (at = line.find_first_not_of(" \t\r", at)) != line.npos && line[at] != '#';) {
        const bool isQuoted = line[at] == '"';
        const size_t from = at + isQuoted;
        const size_t end = line[at] == '{' ? EndOfObject(line, at)
                                           : std::min(isQuoted ? line.find('"', from) : line.find_first_of(" \t\r", from), line.size());
        words.emplace_back(line.substr(from, end - from));
        at = std::min(end + isQuoted, line.size());
    }
    return words;
}

}
