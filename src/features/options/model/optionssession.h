#pragma once

#include <string>

/// What the login and the settings window share.
class OptionsSession {
public:
    /// For errors after which nobody can go on: leads back to the start scene, unless we are there.
    static void logOut();

    /// The current account's password while the program runs; it is never written down.
    static std::string pwInit;
};
