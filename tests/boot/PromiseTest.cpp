/*
 * Settles promises by hand and checks what their handlers hear; a last test covers the order of a
 * pool of objects. No frame is ever run, because handlers are called within Resolve or Reject, or
 * at once when the promise is already settled. Copies of a promise share one state, so a test can
 * hand out a copy and settle its own. Of reads that state as text, which lets values and errors be
 * compared alike.
 */
#include "boot/Promise.h"

#include <gtest/gtest.h>

#include "Code/Framework/core/ObjectPool.h"

namespace HotFix {

namespace {

std::exception_ptr Error(const char* text) { return std::make_exception_ptr(std::runtime_error(text)); }

// What a promise has come to: its value, its error, or nothing.
std::string Of(const Promise<std::string>& promise) {
  // Has to return here: handlers added to a pending promise would be kept, with references to a
  // local string that is gone by the time they run.
  if (promise.CurState() == PromiseState::Pending) return "pending";
  std::string result;
  // The promise is settled, so one of the two handlers runs on the spot and the other is never
  // called.
  promise.Done([&](const std::string& value) { result = value; });
  promise.Catch([&](const std::exception_ptr& error) { result = "error: " + MessageOf(error); });
  return result;
}

std::string MessageOfCall(const std::function<void()>& call) {
  try {
    call();
  } catch (const std::exception& exception) {
    return exception.what();
  }
  return "";
}

}  // namespace

TEST(Promises, AreSettledOnceAndTellTheirHandlersInOrder) {
  Promise<std::string> promise;
  std::string heard;
  promise.Done([&] { heard += "done "; })
      .Done([&](const std::string& value) { heard += value + " "; })
      .Catch([&](const std::exception_ptr&) { heard += "error "; });
  promise.Resolve("first");
  // Handlers that take the value run before those that take nothing, although the latter was added
  // first.
  EXPECT_EQ(heard, "first done ");
  EXPECT_EQ(MessageOfCall([&] { promise.Resolve("second"); }),
            "Attempt to resolve a promise that is already in state: Resolved, a promise can only be resolved "
            "when it "
            "is still in state: Pending");
  // The text of the refused error, here "late", is attached to the complaint so that it is not
  // lost.
  EXPECT_EQ(MessageOfCall([&] { promise.Reject(Error("late")); }),
            "Attempt to reject a promise that is already in state: Resolved, a promise can only be rejected "
            "when it "
            "is still in state: Pendinglate");
  EXPECT_EQ(Of(promise), "first");
}

TEST(Promises, StopAtAHandlerThatThrows) {
  Promise<std::string> promise;
  bool isCalled = false;
  promise.Done([](const std::string&) { throw std::runtime_error("broken"); }).Done([&] { isCalled = true; });
  // An exception from a Done handler leaves through Resolve and skips the handlers after it. The
  // promise was resolved before they were called, so it keeps its value.
  EXPECT_EQ(MessageOfCall([&] { promise.Resolve("value"); }), "broken");
  EXPECT_FALSE(isCalled);
  EXPECT_EQ(Of(promise), "value");
}

TEST(Promises, PassValuesAndErrorsDownTheirChain) {
  Promise<int> start;
  Promise<std::string> later;
  // Then waits for the promise that its function returns, so chained stays pending after start is
  // resolved until later is resolved too.
  auto chained = start.Then([&](int) { return later; });
  auto changed = start.Transform([](int value) { return std::to_string(value + 1); });
  auto thrown = start.Transform([](int) -> std::string { throw std::runtime_error("no value"); });
  auto thrownInChain =
      start.Then([](int) -> Promise<std::string> { throw std::runtime_error("no promise"); });
  // Unlike in Done, exceptions thrown in Then and Transform do not escape from here; they reject
  // the promise that follows.
  start.Resolve(1);
  EXPECT_EQ(Of(chained), "pending");
  later.Resolve("later");
  EXPECT_EQ(Of(chained), "later");
  EXPECT_EQ(Of(changed), "2");
  EXPECT_EQ(Of(thrown), "error: no value");
  EXPECT_EQ(Of(thrownInChain), "error: no promise");

  auto failed = Promise<int>::Rejected(Error("no start"));
  // The function is skipped and the same error is passed on.
  EXPECT_EQ(Of(failed.Transform([](int) { return std::string(); })), "error: no start");
}

TEST(Promises, WaitForAllOfThem) {
  Promise<std::string> parts[3];
  auto whole = [](const Promise<std::vector<std::string>>& all) {
    return all.Transform([](const std::vector<std::string>& values) {
      std::string text;
      for (const std::string& value : values) text += value;
      return text;
    });
  };
  auto all = whole(Promise<std::string>::All({parts[0], parts[1], parts[2]}));
  // Settled as c, a, b, yet joined as abc: values keep the places of their promises. An empty list
  // is complete at once.
  parts[2].Resolve("c");
  parts[0].Resolve("a");
  EXPECT_EQ(Of(all), "pending");
  parts[1].Resolve("b");
  EXPECT_EQ(Of(all), "abc");
  EXPECT_EQ(Of(whole(Promise<std::string>::All({}))), "");

  Promise<std::string> good, bad, worse;
  auto failing = whole(Promise<std::string>::All({good, bad, worse}));
  bad.Reject(Error("bad"));
  // The first rejection decides. What settles afterwards is ignored, without the complaint about a
  // promise settled twice.
  worse.Reject(Error("worse"));
  good.Resolve("good");
  EXPECT_EQ(Of(failing), "error: bad");
}

TEST(ObjectPools, HandOutTheOldestFirst) {
  struct Thing {
    int disposed = 0;
    void Dispose() { disposed++; }
  };
  ObjectPool<Thing> pool;
  std::vector<ObjectPool<Thing>::Item> list{std::make_shared<Thing>(), std::make_shared<Thing>()};
  // Recycling empties the list, so these copies are needed to recognise the objects later.
  auto first = list[0], second = list[1], third = std::make_shared<Thing>();
  pool.Recycle(list);
  pool.Recycle(third);
  EXPECT_TRUE(list.empty());
  EXPECT_EQ(pool.Allocate(), first);
  EXPECT_EQ(pool.Allocate(), second);
  EXPECT_EQ(pool.Allocate(), third);
  EXPECT_EQ(first->disposed, 0) << "those of a list come back as they are";
  // An object recycled singly is disposed of once on its way into the pool.
  EXPECT_EQ(third->disposed, 1);
  // The pool is empty and makes a new object. As first is still held here, the new one cannot have
  // its address.
  EXPECT_NE(pool.Allocate(), first);
}

}  // namespace HotFix
