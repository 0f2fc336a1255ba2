#pragma once

#include <filesystem>
#include <string>

/// Where the host reads messages of the servers: the log, and the terminal from which they were started, as long as it is open.
namespace hostlog {

/// Redirects this process's output into the log, and keeps the terminal for `Tell`.
void LeaveTerminal(const std::filesystem::path& log);
/// Redirects this process's output into the log. A link in its place is removed, as a copied world may bring a link to any other file.
void PrintInto(const std::filesystem::path& log);

bool HasTerminal();
/// Writes a line into the terminal, without ever waiting for it. The line goes into the log only if there is no terminal or it is blocked,
/// as verification codes don't belong there.
void Tell(const std::string& line);

/// Limits how many lines of each kind go into the log. Otherwise a client that causes errors all the time would push out everything else,
/// such as a code that a friend waits for. If the disk is full, the first line goes to the terminal instead.
void KeepFewOfEachKind();
/// If the log has become long, renames it, which replaces the previous one, and begins a new log. So the disk doesn't fill up over the
/// years, or when somebody floods the servers with invalid requests.
void TurnOver(const std::filesystem::path& log);

}
