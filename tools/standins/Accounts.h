// The accounts of the stand-in gateway: who may log in, with which characters, and what they saved. Every
// device gets an account at its first login and finds it again later, also after the gateway was started
// anew.
//
//   Accounts accounts(gateway, folder / "accounts.json");
//
// A script that is read later answers in its place.
#pragma once

#include <filesystem>
#include <map>
#include <vector>

#include "engine/base/FileLock.h"
#include "tools/standins/Gateway.h"

namespace StandIns {

class Accounts {
 public:
  int64_t tokenSeconds = 6 * 3600;  // for which a token is good

  Accounts(Gateway& gateway, std::filesystem::path file);
  ~Accounts() { gateway.ForgetAnswers(); }
  void Answer(Gateway& gateway);  // again, after something else has answered in its place

 private:
  struct Character {
    int64_t id = 0, lastLogin = 0;
    int32_t serverId = 0;
    std::string name, save;  // the save as it was sent
  };
  struct Account {
    int64_t id = 0;
    std::string userName;
    std::vector<Character> characters;
  };

  // One request's look at the file, which servers beside other clients write, too.
  struct Turn : Engine::FileLock {
    explicit Turn(Accounts& owner);
  };

  void AnswerLogins(Gateway& gateway);
  void AnswerPlayers(Gateway& gateway);
  Account& Find(const std::string& userName);  // or a new one
  Account* WithToken(const std::string& token);
  Character* WithId(int64_t player);
  std::string NewToken(const Account& account);
  IMessage Enter(Gateway::Client& client, Character& character);
  void Load();
  void Store() const;

  Gateway& gateway;
  std::filesystem::path file;
  std::vector<Account> accounts;
  std::map<std::string, int64_t> tokens;  // of this run: whose each is
  int64_t lastId = 100000;
};

}  // namespace StandIns
