#pragma once

#include <filesystem>
#include <string>

/// What the host reads of the servers: the log, and the terminal from which they were started, as long as that is open.
namespace hostlog {

/// This process prints into the log from now on, and keeps its terminal for `Tell`.
void LeaveTerminal(const std::filesystem::path& log);
/// What this process prints goes there from now on. A copy of somebody else's world may bring a link to any other file.
void PrintInto(const std::filesystem::path& log);

bool HasTerminal();
/// Writes into the terminal. Verification codes don't belong into the log, unless there is nothing else, or the terminal stands still.
/// Nobody waits for that.
void Tell(const std::string& line);

/// Has the log get few lines of each kind. Whoever makes the servers complain all the time would push out everything else, such as a code
/// that a friend waits for. A full disk takes no lines: then the terminal gets the first one that tells what is wrong.
void KeepFewOfEachKind();
/// Neither years nor somebody who floods the servers with nonsense may fill the disk: a log that has become long takes the place of the
/// one before, and a new one begins.
void TurnOver(const std::filesystem::path& log);

}
