/*
 * Tests the event bus: which handlers a key reaches and in what order, and what becomes of wrong
 * arguments, of handlers that leave and of keys that look alike. The fixture puts the bus and a
 * listener into a scene, and the listener writes a letter for each call. Heard empties that text,
 * sends the event and returns what was written, so an expected text such as ABA is the order of
 * the calls.
 */
#include <gtest/gtest.h>

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "base/Log.h"
#include "engine/core/Stage.h"

namespace {

// Writes down what it hears.
class Ear : public Component {
 public:
  void A() { heard += "A"; }
  void B() { heard += "B"; }
  void Number(int number) { heard += std::to_string(number); }
  void Text(std::string text) { heard += text; }
  void Once() {
    heard += "1";
    EventManager::Instance()->UnRegisterEvent(EMenuUI::SHOWFOOTER, Handler(this, &Ear::Once));
  }
  std::string heard;
};

class Events : public testing::Test {
 protected:
  Events() { Of<Stage>().Begin(scene); }
  template <class T>
  T& Make() {
    return SceneObject::Make(scene, "object")->Add<T>();
  }
  template <class... A>
  std::string Heard(const EventKey& key, A... arguments) {
    ear.heard.clear();
    bus.ExecuteEvent(key, arguments...);
    return ear.heard;
  }
  ::Run run;
  ::Run::Entry entry{run};
  // Members are built from top to bottom: the run is entered before the stage is asked for, and
  // the scene exists before the bus and the listener are made in it.
  SceneObject& scene = Of<Stage>().AddScene("scene");
  EventManager& bus = Make<EventManager>();
  Ear& ear = Make<Ear>();
};

TEST_F(Events, ReachTheirHandlersInOrderAsOftenAsTheyWereAdded) {
  constexpr auto key = EMenuUI::SHOWFOOTER;
  EXPECT_EQ(Heard(key), "") << "nobody listens yet";
  for (auto handler : {&Ear::A, &Ear::B, &Ear::A}) bus.RegisterEvent(key, Handler(&ear, handler));
  EXPECT_EQ(Heard(key), "ABA");
  bus.UnRegisterEvent(key, Handler(&Make<Ear>(), &Ear::A));
  EXPECT_EQ(Heard(key), "ABA") << "that was somebody else's";
  // One call takes away one of the two entries, and it is the last: ABA becomes AB and not BA.
  bus.UnRegisterEvent(key, Handler(&ear, &Ear::A));
  EXPECT_EQ(Heard(key), "AB");
}

TEST_F(Events, KeysAreTheSameOnlyInKindAndValue) {
  // This key has the number of the client event but is of another kind, so sending the client
  // event doesn't reach it.
  bus.RegisterEvent(EMenuUI(EClientEvent::RESULT), Handler(&ear, &Ear::A));
  bus.RegisterEvent("RESULT", Handler(&ear, &Ear::B));
  EXPECT_EQ(Heard(EClientEvent::RESULT), "");
  EXPECT_EQ(Heard("Result"), "");
  EXPECT_EQ(Heard(std::string("RESULT")), "B");
}

TEST_F(Events, OnlyTheRightArgumentsCount) {
  constexpr auto key = EMenuUI::SELECTFOOTERBUTTON;
  EXPECT_TRUE(bus.RegisterEvent(key, Handler(&ear, &Ear::Number)));
  EXPECT_EQ(Heard(key, 7), "7");
  EXPECT_EQ(Heard(key), "");
  EXPECT_EQ(Heard(key, 7, false), "");
  EXPECT_FALSE(bus.RegisterEvent(key, Handler(&ear, &Ear::A)));
  EXPECT_EQ(Heard(key, 8), "8") << "the refused one has changed nothing";
  bus.UnRegisterEvent(key, Handler(&ear, &Ear::Number));
  EXPECT_TRUE(bus.RegisterEvent(key, Handler(&ear, &Ear::Text))) << "an empty key is free again";
  // The text is sent as a const char* and still fits a handler that takes a std::string.
  EXPECT_EQ(Heard(key, "text"), "text");
}

TEST_F(Events, AHandlerMayLeaveWhileItIsCalled) {
  bus.RegisterEvent(EMenuUI::SHOWFOOTER, Handler(&ear, &Ear::Once));
  bus.RegisterEvent(EMenuUI::SHOWFOOTER, Handler(&ear, &Ear::A));
  EXPECT_EQ(Heard(EMenuUI::SHOWFOOTER), "1A");
  EXPECT_EQ(Heard(EMenuUI::SHOWFOOTER), "A");
}

TEST_F(Events, TheEndOfAMatchClearsWhatItsSceneHears) {
  Ear& service = Make<Ear>();
  service.Object().KeepAcrossScenes();
  for (Ear* listener : {&ear, &service})
    bus.RegisterEvent(EMenuUI::UPDATEKILLCOUNT, Handler(listener, &Ear::A));
  bus.ClearTable();
  EXPECT_EQ(Heard(EMenuUI::UPDATEKILLCOUNT), "");
  EXPECT_EQ(service.heard, "A") << "services live on and go on listening";
}

TEST_F(Events, ThatFitNobodyAreToldOf) {
  std::string log;
  Log::Listener listener([&](Log::Level, const std::string& line) { log += line; });
  bus.RegisterEvent(EMenuUI::SHOWFOOTER, Handler(&ear, &Ear::Number));
  EXPECT_EQ(Heard(EMenuUI::SHOWFOOTER, 1), "1");
  EXPECT_EQ(log, "");
  // In a plain call true would turn into 1. The bus compares the types as they are, so the handler
  // isn't called.
  EXPECT_EQ(Heard(EMenuUI::SHOWFOOTER, true), "");
  std::string key = "EMenuUI " + std::to_string(int(EMenuUI::SHOWFOOTER));
  EXPECT_TRUE(log.find(key + " has handlers of an Event<int>, not of an Event<bool>") != log.npos) << log;
}

}  // namespace
