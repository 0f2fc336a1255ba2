#pragma once

#include <cstdint>
#include <string>

/// Facts about the machine that the game runs on. Unknown ones are empty or 0.
namespace device {

/// Returns an identifier of this machine, which is the same at each start. It doesn't reveal the owner's name.
std::string Id();
/// "ThinkPad X1", "Pixel 7".
std::string Hardware();
/// "Debian GNU/Linux 12".
std::string System();
/// "wifi", "ethernet", "mobile", or "none".
std::string Network();

std::string CpuModel();
int32_t CpuCores();
int64_t MaxCpuFreq(); // in kHz
int64_t TotalMemory(); // in KiB

struct Screen {
    int32_t width = 0, height = 0; // pixels
    float density = 0; // in dots per inch
};
/// Returns the properties of the first display.
Screen MainScreen();

// What reaches out of the game. Servers bring screens along, which may call these as often as they like: so each press of the player allows
// one of them, once.

/// Opens a web page in the browser. Anything but http and https is refused: the address may come from a server.
bool OpenAddress(const std::string& address);
/// Copies a text to the clipboard, as one line: a terminal would run each.
bool Copy(std::string text);
/// The window tells here that the player has pressed a button or key, or touched it.
void Press();

}
