#pragma once

#include <optional>

#include "base/Record.h"
#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"

// The shapes that a phone's screen can have, the longest first.
enum class ScreenRatio { Ratio21x9, Ratio18x9, Ratio16x9, Ratio4x3, Ratio1x1 };
ENUM_NAMES(ScreenRatio, Ratio21x9, Ratio18x9, Ratio16x9, Ratio4x3, Ratio1x1)

// Knows the screen's shape, and tells when the window gets another.
class ResponsiveController : public WholeRun<ResponsiveController> {
 public:
  // Whichever way round the screen is held.
  static ScreenRatio RatioOf(Vec2 screen);

  ScreenRatio screenRatio = ScreenRatio::Ratio16x9;
  Event<> onChangeScreenResolution;

 private:
  void OnInstance() override { CheckScreenRatio(); }
  void OnFrame() override;
  void CheckScreenRatio();
  Vec2 lastScreenSize;
};

// Gives its object another value on some shapes of screen, and the template's own on all others:
// <component type="ResponsiveByScale" Ratio18x9="1.1 1.1"/>
template <class T>
class ResponsiveParentClass : public Component {
 public:
  void UpdateUI() {
    auto controller = ResponsiveController::Instance();
    auto ratio = controller ? controller->screenRatio : ScreenRatio::Ratio16x9;
    SetValue(elements[size_t(ratio)].value_or(usual));
  }

 protected:
  virtual T Value() const = 0;
  virtual void SetValue(const T& value) = 0;

 private:
  void ReadOptionalFields(FieldReader& reader) override {
    for (ScreenRatio ratio : AllOf<ScreenRatio>())
      if (reader.Attribute(NameOf(ratio).c_str()))
        reader.Read(NameOf(ratio).c_str(), elements[size_t(ratio)].emplace());
  }
  void OnCreate() override {
    usual = Value();
    UpdateUI();
    if (auto controller = ResponsiveController::Instance())
      controller->onChangeScreenResolution += {this, &ResponsiveParentClass::UpdateUI};
  }

  T usual{};
  std::optional<T> elements[5];  // by ScreenRatio
};
