#include "platform/store/credentials.h"

#include "platform/guard.h"
#include "platform/store/folder.h"
#include "platform/store/lock.h"
#include "platform/world.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <boost/json.hpp>

#include <filesystem>

namespace json = boost::json;

namespace store {

namespace {

constexpr size_t KeySize = 32, NonceSize = 12, TagSize = 16;

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(const std::string& text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string RandomBytes(size_t count)
{
    std::string bytes(count, '\0');
    if (RAND_bytes(Bytes(bytes), int(count)) != 1)
        throw std::runtime_error("no random numbers for a key");
    return bytes;
}

/// Returns the key, which is created at the first use. A damaged key file is renamed.
std::string KeyIn(const std::string& folder)
{
    const std::string file = folder + "/credentials.key";
    std::string key;
    Guard(nullptr, "reading " + file, [&] { key = ReadAll(file); });
    if (key.size() != KeySize) {
        if (std::filesystem::exists(file))
            SetAside(file);
        key = RandomBytes(KeySize);
        Replace(file, key, Readers::OwnerOnly, Survives::PowerCut);
    }
    return key;
}

// Encrypts with AES-256-GCM, which detects any change. The result consists of nonce, tag and encrypted text.

std::string Encrypted(const std::string& text, const std::string& key)
{
    const std::string nonce = RandomBytes(NonceSize);
    std::string tag(TagSize, '\0'), secret(text.size(), '\0');
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    if (EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce)) != 1
        || EVP_EncryptUpdate(cipher.get(), Bytes(secret), &length, Bytes(text), int(text.size())) != 1
        || EVP_EncryptFinal_ex(cipher.get(), nullptr, &length) != 1
        || EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, TagSize, tag.data()) != 1)
        throw std::runtime_error("the secret could not be encrypted");
    return nonce + tag + secret;
}

std::string Decrypted(const std::string& stored, const std::string& key)
{
    if (stored.size() < NonceSize + TagSize)
        throw std::runtime_error("the file is too short");
    std::string tag = stored.substr(NonceSize, TagSize);
    const std::string secret = stored.substr(NonceSize + TagSize);
    std::string text(secret.size(), '\0');
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    if (EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(stored)) != 1
        || EVP_DecryptUpdate(cipher.get(), Bytes(text), &length, Bytes(secret), int(secret.size())) != 1
        || EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, TagSize, tag.data()) != 1
        || EVP_DecryptFinal_ex(cipher.get(), nullptr, &length) != 1)
        throw std::runtime_error("it was changed, or belongs to another key");
    return text;
}

}

Credentials::Credentials(World& world)
    : Credentials(world.Get<Folder>().Path().string())
{
}

Credentials::Credentials(std::string folder)
    : folder_(std::move(folder))
{
    ReadOrSetAside();
}

bool Credentials::Read()
{
    return Guard(nullptr, "reading the stored credentials", [&] {
        const json::parse_options anyLetters { .allow_invalid_utf8 = true }; // names and cookies from servers may contain invalid UTF-8
        const std::string stored = ReadAll(folder_ + "/credentials");
        if (stored.empty())
            return;
        secrets_ = json::value_to<std::map<std::string, std::string>>(json::parse(Decrypted(stored, KeyIn(folder_)), {}, anyLetters));
        for (const auto& [name, secret] : unsaved_)
            Put(name, secret);
    });
}

/// Reads the file. A damaged one is kept, because it may contain a guest's only password.
void Credentials::ReadOrSetAside()
{
    if (!Read())
        Guard(nullptr, "keeping the stored credentials", [&] { SetAside(folder_ + "/credentials"); });
}

std::string Credentials::Get(const std::string& name) const
{
    const auto found = secrets_.find(name);
    return found == secrets_.end() ? "" : found->second;
}

/// Changes a secret in memory. An empty one is deleted.
void Credentials::Put(const std::string& name, const std::string& secret)
{
    if (secret.empty())
        secrets_.erase(name);
    else
        secrets_[name] = secret;
}

void Credentials::Set(const std::string& name, const std::string& secret)
{
    if (Get(name) == secret)
        return;
    Put(name, secret);
    unsaved_[name] = secret;
    Save();
}

std::vector<std::string> Credentials::Names(std::string_view beginning) const
{
    std::vector<std::string> names;
    for (const auto& [name, secret] : secrets_)
        if (name.starts_with(beginning))
            names.push_back(name.substr(beginning.size()));
    return names;
}

Credentials::~Credentials()
{
    if (!IsSaved())
        Save();
}

/// Writes the changes into the file, which keeps what other programs have stored there.
void Credentials::Save()
{
    std::optional<Lock> lock;
    Guard(nullptr, "locking the credentials", [&] { lock.emplace(folder_ + "/credentials.lock", Lock::Kind::Exclusive); });
    ReadOrSetAside();
    Guard(nullptr, "storing the credentials", [&] {
        Replace(folder_ + "/credentials", Encrypted(json::serialize(json::value_from(secrets_)), KeyIn(folder_)), Readers::OwnerOnly,
            Survives::PowerCut);
        unsaved_.clear();
    });
}

SharedCredentials::SharedCredentials(World& world)
    : all_(world.Get<Folder>().Shared() == world.Get<Folder>().Path() ? world.Get<Credentials>()
                                                                      : others_.emplace(world.Get<Folder>().Shared().string()))
{
}

Credentials& SharedCredentials::Latest()
{
    all_.Read();
    return all_;
}

}
