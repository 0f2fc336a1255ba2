#pragma once

#include <map>
#include <string>
#include <vector>

class World;

namespace store {

/// Stores passwords and session keys on this device. The file is encrypted; the key lies beside it in a file that only the user
/// can read.
class Credentials {
public:
    explicit Credentials(World& world);
    ~Credentials();

    /// Returns a secret, or an empty string if there is none.
    std::string Get(const std::string& name) const;
    /// Stores a secret, or deletes it if it is empty. If the file can't be written, the error is reported, and the next call or the
    /// destructor tries again.
    void Set(const std::string& name, const std::string& secret);

    /// Returns false while the file can't be written, such as on a full disk.
    bool IsSaved() const { return isSaved_; }
    /// Returns the names that begin with `beginning`, without that part.
    std::vector<std::string> Names(std::string_view beginning) const;

private:
    void Save();

    std::string folder_;
    std::map<std::string, std::string> secrets_;
    bool isSaved_ = true;
};

}
