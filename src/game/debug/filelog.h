#pragma once

#include "core/log.h"
#include "platform/component.h"

#include <filesystem>

/// The subject of a line in the log.
enum class DLogType : int32_t { Assert, Error, Exception, Warning, System, Log, AI, Audio, Content, Logic, GUI, Input, Network, Physics };

/// Copies of the log in separate files, for programs without a terminal such as battle servers.
namespace M::KilnFileDebug {

/// Writes lines that begin with their subject: `Debug::LogError("the room is full", DLogType::Network)` writes "[Network] the room is
/// full".
class Debug {
public:
    static void Log(std::string_view message, DLogType type = DLogType::Log);
    static void LogWarning(std::string_view message, DLogType type = DLogType::Warning);
    static void LogError(std::string_view message, DLogType type = DLogType::Error);
};

enum class FileType : int32_t { CSV, JSON, TSV, TXT };

/// A file with a copy of the log. It is closed when the last pointer to it is released.
class DebugFile;

/// Copies every line of the log to a file such as "NAME.2024.05.31.18.00.00.csv" from now on. Without a folder, it is written to the game's
/// folder. If the name is already open, the same file is returned. Throws if the file can't be written.
std::shared_ptr<DebugFile> OpenDebugFile(const std::string& name, FileType type, std::filesystem::path folder = {});
std::filesystem::path PathOf(const DebugFile& file);

/// Copies the log to a file while the component is enabled. It can be part of a scene: `<M.KilnFileDebug.KilnFileDebug fileName="town"/>`.
class KilnFileDebug : public Component {
public:
    /// Creates the component, or returns the existing one with that name. It is kept when other scenes are loaded, unless `destroyOnLoad`
    /// is true. With `useAbsolutePath`, as servers use it, the file is in the folder named by the environment variable KELF_LOGS, or in
    /// "Logs" below the current folder. Throws if the file can't be written.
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

/// Returns a line in the format of the file, without a line end.
std::string Written(FileType type, std::string_view level, std::string_view time, std::string text, std::string place);

}
