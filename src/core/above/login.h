#pragma once

#include "core/above/provided.h"

#include <string>

namespace above {

/// The start scene, where players log in. StartScene, in boot/cover, provides it.
class Login {
public:
    virtual ~Login() = default;

    /// Whether the player is in the start scene.
    virtual bool IsOpen() { return false; }
    /// Begins the login again, in the start scene.
    virtual void LogInAgain() { }
    /// Returns from the game to the start scene.
    virtual void ReturnFromGame() { }
    /// Opens the scene in which a new player creates a role.
    virtual void MakeRole() { }
    /// Notes a step of the start, for finding out where it hangs.
    virtual void Note(const std::string& /*step*/) { }
};

inline constinit Provided<Login> login;

}
