#pragma once

#include "platform/quic/library.h"

#include <algorithm>

namespace quic {

/// The TLS keys that a connection of ngtcp2 has used. If the connection has failed and must not be used any more, this class still releases
/// its keys, as `Memory` does with its memory.
class Keys {
public:
    ~Keys() { Release(); }

    void Add(const ngtcp2_crypto_aead_ctx* key) { AddTo(ofPackets_, key->native_handle); }
    void Add(const ngtcp2_crypto_cipher_ctx* key) { AddTo(ofHeads_, key->native_handle); }
    void Release(ngtcp2_crypto_aead_ctx* key)
    {
        std::erase(ofPackets_, key->native_handle);
        ngtcp2_crypto_delete_crypto_aead_ctx_cb(nullptr, key, nullptr);
    }
    void Release(ngtcp2_crypto_cipher_ctx* key)
    {
        std::erase(ofHeads_, key->native_handle);
        ngtcp2_crypto_delete_crypto_cipher_ctx_cb(nullptr, key, nullptr);
    }
    void Release()
    {
        while (!ofPackets_.empty()) {
            ngtcp2_crypto_aead_ctx key { ofPackets_.back() };
            Release(&key);
        }
        while (!ofHeads_.empty()) {
            ngtcp2_crypto_cipher_ctx key { ofHeads_.back() };
            Release(&key);
        }
    }

private:
    static void AddTo(std::vector<void*>& keys, void* key)
    {
        if (std::ranges::find(keys, key) == keys.end())
            keys.push_back(key);
    }

    std::vector<void*> ofPackets_, ofHeads_; // the keys for the contents of packets, and those for their headers
};

}
