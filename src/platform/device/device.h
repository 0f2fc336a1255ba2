#pragma once

#include <cstdint>
#include <string>

/// Facts about the machine that the game runs on. Unknown ones are empty or 0.
namespace device {

/// Returns an identifier of this machine, which is the same at each start. It doesn't reveal the owner's name.
std::string Id();
/// Returns the model of the machine, such as "ThinkPad X1" or "Pixel 7".
std::string Hardware();
/// Returns the operating system, such as "Debian GNU/Linux 12".
std::string System();
/// Returns the kind of connection: "wifi", "ethernet", "mobile", or "none".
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

// Functions that reach out of the game. Servers provide screens, which could call these functions as often as they like. So each press of
// the player allows only one such call.

/// Opens a web page in the browser. Anything but http and https is refused: the address may come from a server.
bool OpenAddress(const std::string& address);
/// Copies a text to the clipboard. Line breaks become blanks, because a terminal into which the player pastes the text would run each line.
bool Copy(std::string text);
/// Called by the window when the player has pressed a button or key, or touched the screen.
void Press();

}
