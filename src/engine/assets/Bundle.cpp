/*
 * Packs items into one block of bytes and opens such a block again as a shelf of entries. Opening
 * walks the whole index but copies no item: each entry shares the block, keeps it alive and says
 * where its part lies. The shelf is also put on a list of weak pointers, through which lookups by
 * path reach every open bundle. The bundle owns the shelf and takes it off that list when it
 * closes.
 */
#include "engine/assets/Bundle.h"

#include <openssl/sha.h>

#include "engine/assets/AssetShelf.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"

namespace Engine {

namespace {

// The mark, the number of items, and for each its kind, path and size; then their bytes one after the other.
// Numbers have four bytes, the lowest first; texts follow their length.
constexpr std::string_view mark = "BUNDLE1\n";
// Three numbers of four bytes, for an item whose kind and path are both empty: two text lengths
// and the size.
constexpr size_t smallestItem = 12;  // in the index

constinit Global<std::vector<std::weak_ptr<AssetShelf>>> openShelves;

// 258 becomes the bytes 2, 1, 0, 0.
void Append(Bytes& to, uint32_t number) {
  for (int shift = 0; shift < 32; shift += 8) to.push_back(static_cast<uint8_t>(number >> shift));
}
void Append(Bytes& to, std::string_view text) {
  Append(to, static_cast<uint32_t>(text.size()));
  to.insert(to.end(), text.begin(), text.end());
}

struct Reader {
  const Bytes& bytes;
  size_t position = 0;

  // Compares with what is left instead of adding to the position, so a huge count cannot wrap
  // around. The position never passes the end, so the subtraction cannot either.
  std::string_view Take(size_t count) {
    if (count > bytes.size() - position) throw std::runtime_error("it ends too early");
    std::string_view taken = AsText(bytes).substr(position, count);
    position += count;
    return taken;
  }
  uint32_t Number() {
    uint32_t number = 0;
    int shift = 0;
    // By way of uint8_t, as a char of 128 or more may be negative and would set all the higher
    // bits.
    for (char byte : Take(4)) number |= static_cast<uint32_t>(static_cast<uint8_t>(byte)) << 8 * shift++;
    return number;
  }
  std::string Text() { return std::string(Take(Number())); }
};

std::vector<AssetShelf::Entry> ReadIndex(const std::shared_ptr<const Bytes>& bytes, const std::string& name) {
  Reader reader{*bytes};
  if (bytes->size() < mark.size() || reader.Take(mark.size()) != mark)
    throw std::runtime_error("it does not begin as a bundle");
  uint32_t count = reader.Number();
  // Checked before the vector is made, so that a wrong count in a short file cannot ask for a huge
  // allocation. With 120 bytes left, 10 items are the most.
  if (count > (bytes->size() - reader.position) / smallestItem)
    throw std::runtime_error("its index is longer than the file");
  std::vector<AssetShelf::Entry> entries(count);
  for (AssetShelf::Entry& entry : entries) {
    entry.kind = reader.Text();
    entry.path = reader.Text();
    entry.origin = name + ":" + entry.path;
    entry.bundle = bytes;
    entry.size = reader.Number();
  }
  // The bytes begin where the index ends, so the places are known only now. After an index that
  // ends at 50, items of 10 and 5 bytes lie at 50 and 60.
  for (AssetShelf::Entry& entry : entries) {
    entry.offset = reader.position;
    reader.Take(entry.size);
  }
  if (reader.position != bytes->size()) throw std::runtime_error("something follows its last item");
  return entries;
}

}  // namespace

Bytes Bundle::Pack(const std::vector<Item>& items) {
  Bytes bytes(mark.begin(), mark.end());
  Append(bytes, static_cast<uint32_t>(items.size()));
  for (const Item& item : items) {
    Append(bytes, item.kind);
    Append(bytes, item.path);
    Append(bytes, static_cast<uint32_t>(item.bytes.size()));
  }
  for (const Item& item : items) bytes.insert(bytes.end(), item.bytes.begin(), item.bytes.end());
  return bytes;
}

std::string Bundle::HashOf(std::span<const uint8_t> bytes) {
  uint8_t digest[SHA256_DIGEST_LENGTH];
  SHA256(bytes.data(), bytes.size(), digest);
  std::string text;
  // Half of the digest, two digits for each byte, the high one first: 163 gives "a3".
  for (int i = 0; i < 16; i++)
    for (int half : {digest[i] >> 4, digest[i] & 15}) text += "0123456789abcdef"[half];
  return text;
}

Bundle::Bundle(Bytes bytes, const std::string& name) : shelf(std::make_shared<AssetShelf>()) {
  try {
    for (AssetShelf::Entry& entry : ReadIndex(std::make_shared<const Bytes>(std::move(bytes)), name))
      shelf->Add(std::move(entry));
  } catch (const std::exception& exception) {
    throw std::runtime_error("The bundle " + name + " is broken: " + exception.what());
  }
  // Comes last, so that a bundle that failed to open is never listed.
  openShelves->push_back(shelf);
}

Bundle::~Bundle() {
  std::erase_if(*openShelves,
                [this](const std::weak_ptr<AssetShelf>& other) { return other.lock() == shelf; });
  Resources::LeaveToSweep(shelf->Loaded());
}

std::vector<std::shared_ptr<AssetShelf>> Bundle::OpenShelves() {
  std::vector<std::shared_ptr<AssetShelf>> held;
  // A bundle leaves the list before it lets go of its shelf, so lock finds the shelf alive.
  for (const std::weak_ptr<AssetShelf>& shelf : *openShelves) held.push_back(shelf.lock());
  return held;
}

Asset* Bundle::Load(std::string_view path, AssetTest fits) {
  try {
    if (Asset* asset = shelf->Load(path, fits)) return asset;
    LogError("The bundle has no \"" + std::string(path) + "\"");
  } catch (const std::exception& exception) {
    LogError(exception.what());
  }
  return nullptr;
}

std::shared_ptr<Loading<Asset>> Bundle::LoadAsync(std::string_view path, AssetTest fits) {
  return LoadFromShelf(shelf, path, fits);
}

std::vector<Asset*> Bundle::LoadAll(AssetTest fits) { return shelf->LoadAll(fits); }

}  // namespace Engine
