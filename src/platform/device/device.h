#pragma once

#include <cstdint>
#include <string>

/// Facts about the machine the game runs on. What it doesn't tell is empty or 0.
namespace device {

/// The same at each start on this machine, and no name of its owner.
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
    float density = 0; // dots per inch
};
/// Of the first display; asks the window system.
Screen MainScreen();

/// Opens a web page in the browser. Anything but http and https is refused: the address may come from a server.
bool OpenAddress(const std::string& address);
/// Copies a text to the clipboard.
bool Copy(const std::string& text);

}
