#pragma once

#include "core/log.h"
#include "platform/component.h"

#include <filesystem>

/// What a line of the log is about.
enum class DLogType : int32_t { Assert, Error, Exception, Warning, System, Log, AI, Audio, Content, Logic, GUI, Input, Network, Physics };

/// Copies of the log for machines that nobody watches, such as battle servers.
namespace M::KilnFileDebug {

/// Lines that begin with their subject: `Debug::LogError("the room is full", DLogType::Network)` writes
/// "[Network] the room is full".
class Debug {
public:
    static void Log(std::string_view message, DLogType type = DLogType::Log);
    static void LogWarning(std::string_view message, DLogType type = DLogType::Warning);
    static void LogError(std::string_view message, DLogType type = DLogType::Error);
};

enum class FileType : int32_t { CSV, JSON, TSV, TXT };

/// Names one file of the log. The copy ends when the last one who holds it lets go.
class DebugFile;

/// From now on every line of the log goes into "NAME.2024.05.31.18.00.00.csv" too, in the game's folder or another.
/// A name that is open already gives the same file. One that can't be written throws.
std::shared_ptr<DebugFile> OpenDebugFile(const std::string& name, FileType type, std::filesystem::path folder = {});
std::filesystem::path PathOf(const DebugFile& file);

/// Copies the log while it is enabled. A scene that has one is logged: `<M.KilnFileDebug.KilnFileDebug fileName="town"/>`.
class KilnFileDebug : public Component {
public:
    /// One for each name; it stays when other scenes are loaded, unless it shall not. Servers write into the folder
    /// that KELF_LOGS names, or into "Logs" where they were started, not into the game's folder. A file that can't be written throws.
    static Ref<KilnFileDebug> CreateDebugFile(
        const std::string& fileName, bool useAbsolutePath, FileType fileType, bool destroyOnLoad = false);

    std::string fileName;
    FileType fileType = FileType::CSV;
    bool useAbsolutePath = false;

private:
    static std::shared_ptr<DebugFile> Open(const std::string& name, FileType type, bool useAbsolutePath);
    void OnEnable() override { file_ = Open(fileName, fileType, useAbsolutePath); }
    void OnDisable() override { file_ = nullptr; }

    std::shared_ptr<DebugFile> file_;
};

/// One record as its file writes it, without a line end.
std::string Written(FileType type, std::string_view level, std::string_view time, std::string text, std::string place);

}
