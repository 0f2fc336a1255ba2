#pragma once

#include <string>

/// Functions and data that the login and the settings window have in common.
class OptionsSession {
public:
    /// Called after errors that make it impossible to continue. Returns to the start scene, unless it is loaded already.
    static void logOut();

    /// The password of the current account. It exists only in memory, and is never stored.
    static std::string pwInit;
};
