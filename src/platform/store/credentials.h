#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

class World;

namespace store {

/// Stores passwords and session keys on this device. The file is encrypted; the key lies beside it in a file that only the user
/// can read. Several programs may use the same file: each changes only the secrets that it sets.
class Credentials {
public:
    /// Opens the credentials of this window.
    explicit Credentials(World& world);
    /// Opens the credentials in any folder.
    explicit Credentials(std::string folder);
    ~Credentials();

    /// Returns a secret, or an empty string if there is none.
    std::string Get(const std::string& name) const;
    /// Stores a secret, or deletes it if it is empty. If the file can't be written, the error is reported, and the next call or the
    /// destructor tries again.
    void Set(const std::string& name, const std::string& secret);

    /// Returns false while the file can't be written, such as on a full disk.
    bool IsSaved() const { return unsaved_.empty(); }
    /// Returns the names that begin with `beginning`, without that part.
    std::vector<std::string> Names(std::string_view beginning) const;
    /// Reads the file again, as another program may have changed it. Changes that couldn't be written yet stay. If the file is missing
    /// or can't be read, everything stays as it was. Returns false if it can't be read.
    bool Read();

private:
    void ReadOrSetAside();
    void Put(const std::string& name, const std::string& secret);
    void Save();

    std::string folder_;
    std::map<std::string, std::string> secrets_;
    std::map<std::string, std::string> unsaved_; // changes that the file lacks; the secret is empty if it was deleted
};

/// The credentials that all windows of the program on this device share. For the first window, they are the same as its own.
class SharedCredentials {
public:
    explicit SharedCredentials(World& world);

    /// Returns the credentials as the last change of any window has left them.
    Credentials& Latest();

private:
    std::optional<Credentials> others_; // null in the first window
    Credentials& all_;
};

}
