#pragma once

#include <cstddef>
#include <cstdlib>

namespace quic {

/// The memory that a C library allocates for one object. It can be released without the library's help. The static functions have the
/// signatures that C libraries expect of an allocator; `memory` is always the Memory.
class Memory {
public:
    Memory() = default;
    Memory(const Memory&) = delete;
    Memory& operator=(const Memory&) = delete;
    ~Memory() { Release(); }

    void Release()
    {
        while (first_.next)
            Free(first_.next + 1, this);
    }

    static void* Allocate(size_t size, void* memory) { return Enter(std::malloc(sizeof(Block) + size), memory); }
    static void* AllocateZeros(size_t count, size_t size, void* memory)
    {
        return Enter(std::calloc(1, sizeof(Block) + count * size), memory);
    }
    static void* Resize(void* piece, size_t size, void* memory)
    {
        if (!piece)
            return Allocate(size, memory);
        Block* const old = Leave(piece);
        void* const resized = Enter(std::realloc(old, sizeof(Block) + size), memory);
        if (!resized)
            Enter(old, memory);
        return resized;
    }
    static void Free(void* piece, void*)
    {
        if (piece)
            std::free(Leave(piece));
    }

private:
    /// The header in front of each allocation, which links all of them. Its size keeps what follows aligned.
    struct alignas(std::max_align_t) Block {
        Block* before = nullptr;
        Block* next = nullptr;
    };

    /// Adds a new block to the list, and returns the memory after its header.
    static void* Enter(void* allocated, void* memory)
    {
        if (!allocated)
            return nullptr;
        Block& first = static_cast<Memory*>(memory)->first_;
        auto* const block = new (allocated) Block { &first, first.next };
        if (block->next)
            block->next->before = block;
        return (first.next = block) + 1;
    }
    /// Removes a block from the list, and returns its header.
    static Block* Leave(void* piece)
    {
        Block* const block = static_cast<Block*>(piece) - 1;
        block->before->next = block->next;
        if (block->next)
            block->next->before = block->before;
        return block;
    }

    Block first_;
};

}
