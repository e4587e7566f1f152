#pragma once

#include <any>
#include <map>
#include <string>

class State;
class StateMachine;

class IState {
 public:
  virtual ~IState() = default;
  virtual void Initialize(std::string name, StateMachine& machine) = 0;
  virtual void Initialize() = 0;
  virtual void Enter(const std::any& data) = 0;
  virtual void OnFrame() = 0;
  virtual void Exit() = 0;
  virtual void AddTransition(State& to, const std::string& eventName) = 0;
  virtual void AddAutoTransition(State& to) = 0;
};

// One state of a StateMachine. What it does stands in a class that derives from it: set-up in Initialize,
// once the machine has taken it in, and the rest in Enter, OnFrame and Exit.
class State : public IState {
 public:
  // Called by the machine. The transitions that the state had until then are gone.
  void Initialize(std::string name, StateMachine& machine) final;
  void Initialize() override {}
  // The data is what the event carried, empty for most.
  void Enter(const std::any& /*data*/) override {}
  void OnFrame() override {}
  void Exit() override {}
  // The first transition of a name stays.
  void AddTransition(State& to, const std::string& eventName) override;
  void AddAutoTransition(State& to) override;

  std::string Name;
  std::map<std::string, State*> transitions;  // by the event that takes them
  StateMachine* stateMachine = nullptr;
};
