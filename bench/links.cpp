// Sealing and opening the game server's packets, checksum included, beside OpenSSL's bare cipher on the same
// bytes; and what a frame pays for a connection on which nothing happens.
#include <benchmark/benchmark.h>
#include <openssl/evp.h>

#include "engine/base/Log.h"
#include "net/gameserver/NetworkManager.h"
#include "tools/standins/GameServer.h"

using namespace Game::Net;

namespace {

// Sixteen bytes, the key length of AES-128, which BareCipher uses too.
std::shared_ptr<Crypto::AESKeyConfig> Key() {
  auto key = std::make_shared<Crypto::AESKeyConfig>();
  key->Key.assign(16, 7);
  return key;
}

void BareCipher(benchmark::State& state, bool encrypts) {
  Bytes from(state.range(0), 7), to(state.range(0)), key(16, 7);
  EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
  for (auto _ : state) {
    int length = 0;
    // Set up anew in each pass, because CBC would otherwise chain on from the last block of the
    // pass before. The cost of taking in the key is thus part of the time.
    EVP_CipherInit_ex(context, EVP_aes_128_cbc(), nullptr, key.data(), key.data(), encrypts);
    // Without padding the update writes no more than it reads, so a target as long as the source
    // is enough.
    EVP_CIPHER_CTX_set_padding(context, 0);
    EVP_CipherUpdate(context, to.data(), &length, from.data(), static_cast<int>(from.size()));
    benchmark::DoNotOptimize(to.data());
  }
  EVP_CIPHER_CTX_free(context);
  // Counts the body's bytes alone, as Seal and Open do, so the rates can be compared directly.
  state.SetBytesProcessed(state.iterations() * state.range(0));
}

void Seal(benchmark::State& state) {
  auto key = Key();
  Bytes body(state.range(0), 7);
  Msg::DataMsg packet{.PacketType = Msg::PacketType::REQUEST, .Data = body};
  for (auto _ : state) benchmark::DoNotOptimize(Codec::DataMsgEncoder::Encode(packet, key.get()));
  state.SetBytesProcessed(state.iterations() * state.range(0));
}

void Open(benchmark::State& state) {
  auto key = Key();
  // A push: its type, 0, the id, the length of the body, the body.
  Bytes frame(Msg::NetMsg::MIN_LENGTH + Codec::DataMsgEncoder::SEAL_LENGTH);
  ::Net::BigWriter(frame).Byte(3).Byte(0).Int(206).Int(state.range(0)).Put(Bytes(state.range(0), 7));
  // The body must be in place before it is encrypted, and the header is written after that. The
  // loop then undoes both layers in reverse, from the same frame each time, so decoding must leave
  // the frame unchanged.
  Codec::DataMsgEncoder::Encrypt(frame, *key);
  Codec::NetMsgEncoder::WriteHeader(frame, Msg::MsgType::DATA);
  for (auto _ : state)
    benchmark::DoNotOptimize(Codec::DataMsgDecoder::Decode(*Codec::NetMsgDecoder::Decode(frame), key.get()));
  state.SetBytesProcessed(state.iterations() * state.range(0));
}

void IdleFrame(benchmark::State& state) {
  Engine::LogCapture quiet;
  // Declared before the manager, so it is destroyed after it and the connection never outlives its
  // server.
  StandIns::GameServer server;
  NetworkManager manager;
  // Update is called until the connection stands, so that the timed calls find it open with
  // nothing to do.
  manager.Connect("127.0.0.1", server.Port());
  while (!manager.IsConnected()) manager.Update();
  for (auto _ : state) manager.Update();
}

constexpr int64_t sizes[] = {100, 64 << 10, 1 << 20};

BENCHMARK(IdleFrame);
// Benchmarks run in the order they are registered, which puts each bare cipher right above its
// counterpart: encrypting above Seal, decrypting above Open.
BENCHMARK_CAPTURE(BareCipher, Encrypting, true)->ArgsProduct({{std::begin(sizes), std::end(sizes)}});
BENCHMARK(Seal)->ArgsProduct({{std::begin(sizes), std::end(sizes)}});
BENCHMARK_CAPTURE(BareCipher, Decrypting, false)->ArgsProduct({{std::begin(sizes), std::end(sizes)}});
BENCHMARK(Open)->ArgsProduct({{std::begin(sizes), std::end(sizes)}});

}  // namespace

BENCHMARK_MAIN();
