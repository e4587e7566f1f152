/*
 * Turns XML state machines into shared plans and runs them on scene objects. In the stage's motion
 * phase Animators advances its active animators; an Animator then poses its objects, sends the
 * events it passed and takes the ways whose conditions hold. Triggers and values set from outside
 * take ways at once, through the same Follow and Enter. A plan is looked up once, in OnCreate, so
 * its folder has to be added before. Character plays states by name and tells when one has ended.
 */
#include "engine/ui/Animator.h"

#include <algorithm>
#include <filesystem>
#include <pugixml.hpp>

#include "base/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Visual.h"

COMPONENT(Animator);
COMPONENT(Character);

enum class Moved { x, y, scale, scaleX, scaleY, rotation, opacity, fill, shown };
ENUM_NAMES(Moved, x, y, scale, scaleX, scaleY, rotation, opacity, fill, shown)

struct AnimatorPlan {
  struct Key {
    float at = 0, value = 0;
  };
  struct Move {
    std::string of;
    Moved what = Moved::x;
    std::vector<Key> keys;
    Ease ease = Ease::InOutSine;

    // Before the first key its value holds, after the last key the last one. With keys 0:0.6 and
    // 0.25:1, time 0.125 gives the ease 0.5 and blends from 0.6 towards 1. The divisor is above
    // zero, because a key that time has reached is passed over. It needs at least one key, which
    // Read sees to.
    float At(float time) const {
      if (time <= keys.front().at) return keys.front().value;
      for (size_t i = 1; i < keys.size(); ++i)
        if (time < keys[i].at) {
          const Key &a = keys[i - 1], &b = keys[i];
          return Between(a.value, b.value, Eased(ease, (time - a.at) / (b.at - a.at)));
        }
      return keys.back().value;
    }
  };
  struct Happening {
    float at = 0, value = 0;
    std::string name;
  };
  struct State {
    std::string name;
    float length = 0;
    bool loop = false;
    std::vector<Move> moves;
    std::vector<Happening> events;
  };
  struct Way {
    int from = -1, to = -1;  // -1: from any state
    std::string trigger, value;
    int is = 1;
  };
  std::vector<State> states;
  std::vector<Way> ways;

  int Find(std::string_view name) const {
    for (size_t i = 0; i < states.size(); ++i)
      if (states[i].name == name) return int(i);
    return -1;
  }
};

namespace {

constexpr float kSlack = 1e-4f;  // steps that add up to a length are seldom exact

// Reads one plan; answers what is wrong with it, or nothing.
std::string Read(pugi::xml_node node, AnimatorPlan& plan) {
  for (auto s : node.children("state")) {
    AnimatorPlan::State state;
    state.name = s.attribute("name").value();
    state.length = s.attribute("length").as_float();
    state.loop = s.attribute("loop").as_bool();
    for (auto m : s.children("move")) {
      AnimatorPlan::Move move;
      move.of = m.attribute("of").value();
      if (!FieldReader::Parse(std::string_view(m.attribute("what").value()), move.what))
        return state.name + ": move what?";
      if (m.attribute("ease") &&
          !FieldReader::Parse(std::string_view(m.attribute("ease").value()), move.ease))
        return state.name + ": no such ease";
      for (auto& word : FieldReader::Words(m.attribute("keys").value())) {
        AnimatorPlan::Key key;
        size_t colon = word.find(':');
        if (colon == word.npos || !FieldReader::Parse(std::string_view(word).substr(0, colon), key.at) ||
            !FieldReader::Parse(std::string_view(word).substr(colon + 1), key.value))
          return state.name + ": key " + word + " can't be read";
        // A state lasts at least until its latest key: length 0.2 with a key at 0.25 becomes 0.25.
        // Events don't stretch it.
        state.length = std::max(state.length, key.at);
        move.keys.push_back(key);
      }
      if (move.keys.empty()) return state.name + ": a move without keys";
      state.moves.push_back(std::move(move));
    }
    for (auto e : s.children("event"))
      state.events.push_back(
          {e.attribute("at").as_float(), e.attribute("value").as_float(), e.attribute("name").value()});
    plan.states.push_back(std::move(state));
  }
  if (plan.states.empty()) return "it has no states";
  // Read after the states, whose indices the ways hold. A missing `from` becomes -1, any state;
  // one that names an unknown state is refused below.
  for (auto g : node.children("go")) {
    AnimatorPlan::Way way{g.attribute("from") ? plan.Find(g.attribute("from").value()) : -1,
                          plan.Find(g.attribute("to").value()), g.attribute("trigger").value(),
                          g.attribute("if").value(), g.attribute("is").as_int(1)};
    if (way.to < 0 || (g.attribute("from") && way.from < 0))
      return "a way from or to a state that isn't there";
    plan.ways.push_back(std::move(way));
  }
  return {};
}

}  // namespace

Animators::Animators() {
  Of<Stage>().At(Phase::Motion, [this] {
    std::erase_if(all, [](auto& a) { return !a; });
    auto& stage = Of<Stage>();
    // By index, with the size asked anew: callbacks inside Advance may create animators, whose
    // OnCreate appends to this list.
    for (size_t i = 0; i < all.size(); ++i) {
      auto a = all[i].get();
      if (!a || !a->IsActive()) continue;
      // Other states move in every frame, loops only on the stage's beats and then by the beat's
      // delta.
      if (!a->IsLooping())
        a->Advance(stage.Delta());
      else if (stage.IsBeat())
        a->Advance(stage.BeatDelta());
    }
  });
}

void Animators::AddFolder(const std::string& folder) {
  std::error_code error;
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
    if (entry.path().extension() != ".xml") continue;
    pugi::xml_document document;
    auto result = document.load_file(entry.path().c_str());
    std::string problem = result ? "" : result.description();
    auto top = document.document_element();
    auto add = [&](pugi::xml_node node) {
      auto plan = std::make_shared<AnimatorPlan>();
      std::string wrong = Read(node, *plan);
      // A later plan of the same name replaces the earlier one; animators that hold the old one go
      // on with it.
      if (wrong.empty())
        plans[node.attribute("name").value()] = plan;
      else
        problem = std::string(node.attribute("name").value()) + ": " + wrong;
    };
    if (std::string_view(top.name()) == "animator")
      add(top);
    else
      for (auto node : top.children("animator")) add(node);
    if (problem.empty()) continue;
    problems.push_back(entry.path().filename().string() + ": " + problem);
    Log::Error("animator {}", problems.back());
  }
}

std::shared_ptr<const AnimatorPlan> Animators::Find(const std::string& name) const {
  auto found = plans.find(name);
  return found == plans.end() ? nullptr : found->second;
}

void Animator::OnCreate() {
  source = Of<Animators>().Find(plan);
  if (!source) Log::Error("{}: there is no animator plan {}", Description(), plan);
  auto& problems = Of<Templates>().problems;
  for (auto& state : source ? source->states : std::vector<AnimatorPlan::State>())
    for (auto& move : state.moves)
      if (!move.of.empty() && !Object().Find(move.of))
        problems.push_back(Description() + ": " + plan + " moves " + move.of + ", which isn't there");
  Of<Animators>().all.push_back(this);
}

// Begins with the first state each time; there is one, as Read refuses a plan without states.
// Values and unused triggers are kept from before.
void Animator::OnEnable() {
  if (!source) return;
  Enter(0, 0);
  Follow();  // a trigger set in the step that shows the object counts
}

void Animator::SetTrigger(const std::string& name) {
  if (!HasTrigger(name)) triggers.push_back(name);
  if (IsActive() && source) Follow();
}
void Animator::ResetTrigger(const std::string& name) {
  std::erase(triggers, name);
}
bool Animator::HasTrigger(const std::string& name) const {
  return std::find(triggers.begin(), triggers.end(), name) != triggers.end();
}

void Animator::SetInt(const std::string& name, int value) {
  values[name] = value;
  if (IsActive() && source) Follow();
}
int Animator::GetInt(const std::string& name) const {
  auto found = values.find(name);
  return found == values.end() ? 0 : found->second;
}

// `from` is a part of the length: 0.5 in a state of 0.4 seconds begins at 0.2.
void Animator::Play(const std::string& name, float from) {
  int wanted = source ? source->Find(name) : -1;
  if (wanted < 0) return Log::Error("{}: no state {}", Description(), name);
  Enter(wanted, from);
}

const std::string& Animator::State() const {
  static const std::string none;
  return source && state >= 0 ? source->states[state].name : none;
}

// Grows beyond 1 in loops: time 5 at length 2 gives 2.5. Without a state or a length it is 1,
// which counts as ended.
float Animator::NormalizedTime() const {
  if (!source || state < 0) return 1;
  float length = source->states[state].length;
  return length > 0 ? float(time / length) : 1;
}

float Animator::Length(const std::string& name) const {
  int found = source ? source->Find(name) : -1;
  return found < 0 ? 0 : source->states[found].length;
}

void Animator::Enter(int to, float from) {
  // Sent while the old state and its time still stand, which Character::OnLeft relies on. The new
  // pose is applied before onEnter, so its listeners find the objects in place.
  if (state >= 0) onLeave(State());
  state = to;
  time = from * source->states[to].length;
  Apply();
  onEnter(State());
}

// Takes the ways whose conditions hold, until none does.
void Animator::Follow() {
  // The bound ends a ring of ways whose conditions keep holding: with three states, one call takes
  // four at most.
  for (size_t steps = 0; steps <= source->states.size(); ++steps) {
    auto& now = source->states[state];
    bool ended = !now.loop && time >= now.length;
    auto way = std::find_if(source->ways.begin(), source->ways.end(), [&](auto& w) {
      // A way from any state doesn't lead into the state that runs already, or a lasting value
      // would restart it in every step. With a trigger it may, since the trigger is used up.
      if (w.from >= 0 ? w.from != state : w.to == state && w.trigger.empty()) return false;
      if (!w.trigger.empty()) return HasTrigger(w.trigger);
      return w.value.empty() ? ended : GetInt(w.value) == w.is;
    });
    if (way == source->ways.end()) return;
    // Used up before Enter, so that a listener there can set the same trigger anew.
    if (!way->trigger.empty()) ResetTrigger(way->trigger);
    Enter(way->to, 0);
  }
}

bool Animator::IsLooping() const {
  return source && state >= 0 && source->states[state].loop;
}

void Animator::Advance(double seconds) {
  if (!source || state < 0) return;
  auto plan = source;  // an event may replace it
  int running = state;
  auto& now = plan->states[running];
  double before = time, step = seconds * speed;
  if (step == 0 || (!now.loop && time >= now.length && now.length > 0)) return Follow();
  time += step;
  // With a length of 0.25, time 0.24995 counts as the end, so the state is over now and not a step
  // later.
  if (!now.loop && time > now.length - kSlack) time = now.length;
  Apply();
  for (auto& event : now.events) {
    // Each lap of a loop has its own.
    float length = now.loop && now.length > 0 ? now.length : HUGE_VALF;
    // When the event is next due, counted from `before`. Length 2, event at 0.5, step from 2.4 to
    // 2.6: ceil(0.95) is one lap, so it is due at 2.5 and sent. A step includes its start but not
    // its end, so an event on the border comes once.
    double next =
        length == HUGE_VALF ? event.at : event.at + std::ceil((before - event.at) / length) * length;
    bool isLast = !now.loop && time == now.length && before < time;  // no step begins there
    if (next >= before && (next < time || (isLast && next == time))) onEvent(event.name, event.value);
    // A listener has led to another state, and the events left belong to the old one.
    if (state != running) return;
  }
  Follow();
}

// Writes only what the running state moves; what an earlier state changed stays until something
// else sets it.
void Animator::Apply() {
  auto& now = source->states[state];
  float at = float(now.loop && now.length > 0 ? std::fmod(time, now.length) : time);
  for (auto& move : now.moves) {
    SceneObject* o = move.of.empty() ? &Object() : Object().Find(move.of);
    if (!o) continue;
    float value = move.At(at);
    // Kept from the first time that the object is moved in any way. Counting from the present
    // position instead would add the offset up in every step.
    Vec2 rest = rests.try_emplace(o, o->Position()).first->second;
    switch (move.what) {
      case Moved::x:
        o->SetPosition({rest.x + value, o->Position().y});
        break;
      case Moved::y:
        o->SetPosition({o->Position().x, rest.y + value});
        break;
      case Moved::scale:
        o->SetScale(value);
        break;
      case Moved::scaleX:
        o->SetScale({value, o->Scale().y});
        break;
      case Moved::scaleY:
        o->SetScale({o->Scale().x, value});
        break;
      case Moved::rotation:
        o->SetRotation(value);
        break;
      case Moved::opacity:
        if (auto fader = o->Get<Fader>())
          fader->SetOpacity(value);
        else if (auto visual = o->Get<Visual>())
          visual->SetOpacity(value);
        break;
      case Moved::fill:
        if (auto image = o->Get<Image>()) image->SetFill(value);
        break;
      case Moved::shown:
        o->SetShown(value > 0.5f);
        break;
    }
  }
}

void Character::OnCreate() {
  Get<Animator>()->onLeave += Handler(this, &Character::OnLeft);
}

void Character::Play(const std::string& animation, bool repeat) {
  // Comes first: leaving the old state calls OnLeft, which may set hasEnded for the old animation,
  // and clearing it below keeps that from ending the new one.
  Get<Animator>()->Play(animation);
  playing = animation;
  loop = repeat;
  hasEnded = false;
}

void Character::SetSkin(const std::string& to) {
  for (auto& image : Object().AllBelow<Image>()) {
    std::string art = image->Art();
    // From skin "hero" to "knight", "hero/arm" becomes "knight/arm"; the slash leaves "hero2/arm"
    // alone. Without a former skin only the name is noted.
    if (!skin.empty() && art.starts_with(skin + "/")) image->SetArt(to + art.substr(skin.size()));
  }
  skin = to;
}

// A plan may lead on to another state as soon as one has ended.
void Character::OnLeft(std::string state) {
  hasEnded = hasEnded || (state == playing && Get<Animator>()->NormalizedTime() >= 1);
}

void Character::OnFrame() {
  Animator& animator = *Get<Animator>();
  hasEnded = hasEnded || (animator.State() == playing && animator.NormalizedTime() >= 1);
  if (playing.empty() || !hasEnded) return;
  // Copied, and told last: the listener may call Play, and clearing `playing` after that would
  // lose what it began.
  std::string which = playing;
  if (loop)
    Play(which, true);
  else
    playing.clear();
  onComplete(which);
}
