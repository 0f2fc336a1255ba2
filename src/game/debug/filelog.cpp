#include "game/debug/filelog.h"

#include "core/scenes.h"
#include "core/theworld.h"
#include "platform/store/folder.h"
#include "platform/values/utf8.h"

#include <boost/json.hpp>
#include <fmt/format.h>
#include <spdlog/sinks/base_sink.h>

#include <fstream>
#include <map>

// `useAbsolutePath` is missing on purpose: servers send scenes, and these must not write files outside the game's folder
DESCRIBE(M::KilnFileDebug::KilnFileDebug, fileName, fileType)

namespace M::KilnFileDebug {

namespace {

/// Returns the current time as text. `form` is a format of `strftime`.
std::string Now(const char* form)
{
    const std::time_t now = std::time(nullptr);
    std::tm parts {};
    localtime_r(&now, &parts);
    char text[64];
    return { text, std::strftime(text, sizeof(text), form, &parts) };
}

/// Returns the word for the subject of a line.
std::string_view Subject(DLogType type)
{
    static constexpr std::array names { "Assert", "Error", "Exception", "Warning", "System", "Log", "AI", "Audio", "Content", "Logic",
        "GUI", "Input", "Network", "Physics" };
    return names.at(static_cast<size_t>(type));
}

/// Returns the text on one line and without the separator of the columns.
std::string Flat(std::string text, char separator)
{
    std::ranges::replace(text, separator, ' ');
    std::erase_if(text, [](char c) { return c == '\n' || c == '\r'; });
    return text;
}

}

void Debug::Log(std::string_view message, DLogType type) { spdlog::info("[{}] {}", Subject(type), message); }
void Debug::LogWarning(std::string_view message, DLogType type) { spdlog::warn("[{}] {}", Subject(type), message); }
void Debug::LogError(std::string_view message, DLogType type) { spdlog::error("[{}] {}", Subject(type), message); }

std::string Written(FileType type, std::string_view level, std::string_view time, std::string text, std::string place)
{
    switch (type) {
    case FileType::CSV: return fmt::format("{},{},{},{}", level, time, Flat(std::move(text), ','), Flat(std::move(place), ','));
    case FileType::TSV: return fmt::format("{}\t{}\t{}\t{}", level, time, Flat(std::move(text), '\t'), Flat(std::move(place), '\t'));
    case FileType::JSON: return serialize(boost::json::object { { "t", level }, { "tm", time }, { "l", text }, { "s", place } });
    default: return fmt::format("Type: {}\nTime: {}\nLog: {}\nStack: {}", level, time, values::Harmless(text), place);
    }
}

/// A file with a copy of the log.
class DebugFile {
public:
    DebugFile(const std::filesystem::path& file, FileType type)
        : path(file)
        , type_(type)
        , out_(file)
    {
        if (!out_)
            throw std::runtime_error("cannot write " + file.string());
        const char* heads[] { "type,time,log,stack\n", "[", "type\ttime\tlog\tstack\n", "" };
        out_ << heads[size_t(type)] << std::flush;
    }
    ~DebugFile()
    {
        if (type_ == FileType::JSON)
            out_ << "\n]\n";
    }

    /// Writes a line, unless the file is already 4 MB long: players can cause any number of lines, which must not fill the disk.
    void Write(const spdlog::details::log_msg& message)
    {
        constexpr std::streamoff longest = 4 << 20;
        if (out_.tellp() > longest)
            return;
        const std::string place = message.source.empty() ? "" : fmt::format("{}:{}", message.source.filename, message.source.line);
        const std::string_view level = message.level >= spdlog::level::err ? "Error"
            : message.level == spdlog::level::warn                         ? "Warning"
                                                                           : "Log";
        if (type_ == FileType::JSON)
            out_ << (std::exchange(isFirst_, false) ? "\n" : ",\n");
        out_ << Written(type_, level, Now("%Y-%m-%d %H:%M:%S"), { message.payload.data(), message.payload.size() }, place);
        if (type_ != FileType::JSON)
            out_ << '\n';
        out_.flush();
    }

    const std::filesystem::path path;

private:
    FileType type_;
    std::ofstream out_;
    bool isFirst_ = true;
};

namespace {

/// Copies each line of the log to all open debug files. Lines come from several threads; the base class locks a mutex.
class Copies : public spdlog::sinks::base_sink<std::mutex> {
public:
    static Copies& Here()
    {
        static const auto copies = [] {
            const auto made = std::make_shared<Copies>();
            spdlog::default_logger()->sinks().push_back(made);
            return made;
        }();
        return *copies;
    }

    /// Creates a file, or returns the open one with that name.
    std::shared_ptr<DebugFile> Open(const std::string& name, const std::filesystem::path& file, FileType type)
    {
        const std::lock_guard lock(mutex_);
        if (const auto known = files_[name].lock())
            return known;
        constexpr int most = 500; // a limit, because scenes from servers must not fill the disk
        if (++count_ > most)
            throw std::runtime_error("there are too many copies of the log");
        const auto made = std::make_shared<DebugFile>(file, type);
        files_[name] = made;
        return made;
    }

protected:
    /// Called by spdlog for each line of the log.
    void sink_it_(const spdlog::details::log_msg& message) override
    {
        for (const auto& [name, held] : files_) {
            if (const auto file = held.lock())
                file->Write(message);
        }
    }
    void flush_() override { }

private:
    std::map<std::string, std::weak_ptr<DebugFile>> files_;
    int count_ = 0; // number of files that were opened since the program started
};

}

std::shared_ptr<DebugFile> OpenDebugFile(const std::string& name, FileType type, std::filesystem::path folder)
{
    static constexpr std::array endings { "csv", "json", "tsv", "txt" };
    // the name can come from a scene that a server has sent, so it must not contain a path
    if (std::filesystem::path(name).filename() != name || name.find('\0') != name.npos)
        throw std::invalid_argument(fmt::format("a log can't be called {}", name));
    if (folder.empty())
        folder = TheWorld().Get<store::Folder>().Path();
    std::filesystem::create_directories(folder);
    return Copies::Here().Open(name, folder / fmt::format("{}.{}.{}", name, Now("%Y.%m.%d.%H.%M.%S"), endings[size_t(type)]), type);
}

std::filesystem::path PathOf(const DebugFile& file) { return file.path; }

Ref<KilnFileDebug> KilnFileDebug::CreateDebugFile(const std::string& fileName, bool useAbsolutePath, FileType fileType, bool destroyOnLoad)
{
    const std::string name = "debugFile_" + fileName;
    if (const Ref<GameObject> known = TheWorld().Find(name))
        return known->Find<KilnFileDebug>();
    const auto file = Open(fileName, fileType, useAbsolutePath); // opened before the object is created, because this can throw
    const Ref<GameObject> object = TheWorld().Create(name, {}, Born::Inactive);
    const auto made = object->Add<KilnFileDebug>();
    made->fileName = fileName;
    made->fileType = fileType;
    made->useAbsolutePath = useAbsolutePath;
    if (!destroyOnLoad)
        KeepOnLoad(*object);
    object->Active(true);
    return made;
}

/// Opens a file in the game's folder, or with `useAbsolutePath` in the folder for the logs of servers.
std::shared_ptr<DebugFile> KilnFileDebug::Open(const std::string& name, FileType type, bool useAbsolutePath)
{
    const char* logs = std::getenv("KELF_LOGS");
    return OpenDebugFile(name, type,
        !useAbsolutePath ? std::filesystem::path()
            : logs       ? std::filesystem::path(logs)
                         : std::filesystem::current_path() / "Logs");
}

}
