/*
 * Shows one of the player's balances and lets the number run when it changes. BalanceBuilder makes
 * the icon and the number from a "balance" template element. While enabled, the counter listens to
 * Purse, and Follow moves from the number last shown to the new one by calling Show at each step.
 * Show keeps that number in seen, so a change in the middle of a run goes on from what is on the
 * screen.
 */
#include "app/BalanceCounter.h"

#include <cmath>

#include "app/AbbrevationUtility.h"
#include "app/GameConfig.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"

COMPONENT(BalanceCounter);

namespace {

constexpr double kCountsFor = 0.5, kAppears = 0.1;
constexpr int kEnergyIsPlenty = 5;  // from there on none comes by itself
constexpr Vec2 kSize{172, 66};

struct Look {
  const char* icon;
  int sample;  // for a designer who looks at the template alone
};
// Indexed by the number of the Counted value, so the order here has to match that enum.
constexpr Look kLooks[] = {
    {"icons/coin", 12500}, {"icons/gem", 120}, {"icons/brick", 340}, {"icons/energy", 5}, {"icons/star", 58}};

}  // namespace

struct BalanceBuilder {
  static SceneObject& Build(SceneObject& object, FieldReader& reader) {
    auto& counter = object.Add<BalanceCounter>();
    if (const char* of = reader.Attribute("of")) FieldReader::Parse(of, counter.of);
    counter.isSample = reader.ShowsSamples();
    // The default size applies only if the element hasn't been given one.
    if (object.Size() == Vec2{}) object.SetSize(kSize);
    object.Add<Image>().SetArt("ui/well");
    float height = object.Size().y;

    auto add = [&](const char* name) {
      SceneObject* part = SceneObject::Make(object, name);
      part->mirrors = object.mirrors;
      return part;
    };
    counter.icon = &add("icon")->Add<Image>();
    counter.icon->SetArt(kLooks[int(counter.of)].icon);
    counter.icon->keep = true;
    // It stands out over the left end; the number has the rest.
    counter.icon->Object().SetPlace(
        {{0, 0.5f}, {0, 0.5f}, {0.5f, 0.5f}, {height * 0.42f, 0}, {height, height}});
    counter.amount = &add("amount")->Add<::Text>();
    counter.amount->SetStyle("name");
    counter.amount->SetFontSize(height * 0.54f);
    float room = 0;
    if (const char* said = reader.Attribute("room")) FieldReader::Parse(said, room);
    // Half of room comes off the shift and all of it off the width, so the left edge stays and the
    // right edge moves in by room. At height 66 without room the shift is 25.74 and the number is
    // 67.32 narrower than the well.
    counter.amount->Object().SetPlace({{0, 0},
                                       {1, 1},
                                       {0.5f, 0.5f},
                                       {(height * 0.78f - room) / 2, 0},
                                       {-height * 1.02f - room, -height * 0.2f}});
    for (SceneObject* part : {&counter.icon->Object(), &counter.amount->Object()})
      if (Of<Templates>().Turns(*part)) part->MirrorPlace();
    return object;
  }
};
static const TemplateElement balance("balance", BalanceBuilder::Build);

int64_t BalanceCounter::Count() const {
  if (isSample) return kLooks[int(of)].sample;
  auto& profile = ThePlayer();
  switch (of) {
    case Counted::coins:
      return profile.coins;
    case Counted::gems:
      return profile.gems;
    case Counted::bricks:
      return profile.bricks;
    case Counted::energies:
      return profile.energies;
    case Counted::stars:
      // A negative star count shows as 0.
      return std::max(0, profile.stars);
  }
  return 0;
}

void BalanceCounter::OnEnable() {
  Of<Purse>().onChange += Handler(this, &BalanceCounter::Follow);
  enabledAt = Of<Stage>().Time();
  // Shows the balance at once, which also gives seen its starting point for Follow.
  Show(double(Count()));
}

void BalanceCounter::OnDisable() {
  counting.Kill();
  jump.Kill(true);
  Of<Purse>().onChange -= Handler(this, &BalanceCounter::Follow);
}

void BalanceCounter::Follow() {
  double from = seen, to = double(Count());
  // Equal numbers aren't enough to stop here: a run still under way may only be passing this
  // number towards an older target, and has to be replaced.
  if (from == to && counting.IsDone()) return;
  counting.Kill();
  // It has just appeared, and the profile with it.
  if (Of<Stage>().Time() < enabledAt + kAppears) return Show(to);
  // Only a gain makes the icon jump; a loss just counts down.
  if (to > from) Jump();
  counting = Tween(*this, kCountsFor, [this, from, to] {
    // From 100 to 300, a part of 0.5 shows 200.
    return [this, from, to](float part) { Show(from + (to - from) * double(part)); };
  });
  counting.With(Ease::OutQuad);
}

void BalanceCounter::Jump() {
  // A jump still under way isn't started again, so gains in quick succession don't pile up.
  if (jump.IsDone()) jump = PunchScale(icon->Object(), 0.25f, 0.4, 2);
}

void BalanceCounter::Show(double count) {
  seen = count;
  // Steps of a run fall between whole numbers and are rounded before they are shortened: 999,999.6
  // becomes 1,000,000 and shows as 1M.
  auto whole = std::llround(count);
  std::string text = AbbrevationUtility::AbbreviateNumber(whole);
  if (of == Counted::energies) {
    int most = isSample ? kEnergyIsPlenty : TheConfig().start.maxenergy;
    text += "/" + std::to_string(most);
    // Exactly 5 keeps the plain colour and 6 is the first to be tinted, whatever maximum stands
    // after the slash.
    amount->SetTint(whole > kEnergyIsPlenty ? Color::Hex(0x9CFF7A) : Color());
  }
  amount->Set(text);
}
