#pragma once

#include <memory>
#include <mutex>
#include <vector>

namespace norx
{

/** What is expensive to build and the same for several instances: it is built once for each key, and gone with its last
    holder. Whoever asks for it while another thread builds it waits. Not for the audio thread. */
template <typename Key, typename Value>
class SharedValues
{
public:
    /** Build takes the key and returns a pointer to a new value, or null: then the next one tries again. */
    template <typename Build>
    std::shared_ptr<const Value> get (const Key& key, Build&& build)
    {
        const auto entry = findEntry (key);
        const std::scoped_lock guard (entry->lock);
        if (entry->value == nullptr)
            entry->value = build (entry->key);
        return { entry, entry->value.get() };
    }

private:
    struct Entry
    {
        explicit Entry (const Key& k) : key (k) {}

        const Key key;
        std::mutex lock;
        std::shared_ptr<const Value> value;
    };

    std::shared_ptr<Entry> findEntry (const Key& key)
    {
        const std::scoped_lock guard (lock);
        std::erase_if (entries, [] (auto& entry) { return entry.expired(); });
        for (const auto& known : entries)
            if (auto entry = known.lock(); entry != nullptr && entry->key == key)
                return entry;

        auto entry = std::make_shared<Entry> (key);
        entries.push_back (entry);
        return entry;
    }

    std::mutex lock;
    std::vector<std::weak_ptr<Entry>> entries;
};

}
