#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "match/Board.h"

// One seat in the result: who came in where, with what they have won, and what they say about it.
class PlayerResultUi : public Component {
 public:
  void ShowResultData(const Player& player, const Seat& seat);
  // From the side; what was won counts up as soon as it is there.
  void ComeIn(float from, double delay);
  // The server has paid the bricks only now.
  void ShowBricks(int64_t won);

  // A bubble that stays, with the text of an id; empty for none.
  void Say(const std::string& term);
  // One that goes by itself: with words, or with an emoji's picture. Then the lasting one is back.
  void SayForAWhile(const std::string& words, const std::string& emoji);

  // The chest that this seat has won found no free place.
  bool HasNoRoom() const { return noRoom->IsShown(); }
  Vec2 BricksPlace() const { return brickIcon->WorldPosition(); }
  Vec2 EnergiesPlace() const { return energyIcon->WorldPosition(); }
  TEMPLATE_FIELDS(content, glow, panel, badge, profilePic, frame, playerName, kills, deaths, chest, chestIcon,
                  noRoom, coinIcon, coins, brickIcon, bricks, energyIcon, energies, bubble, bubbleText,
                  bubbleEmoji)

 private:
  void ShowChest(int type, bool isFull);
  void DropChest(double delay);
  void CountAll();
  static void CountUp(Text& text);
  void ShowBubble();
  void HideWords();

  Ref<SceneObject> content, glow, chest, noRoom, coinIcon, brickIcon, energyIcon, bubble;
  Ref<Image> panel, badge, profilePic, frame, chestIcon, bubbleEmoji;
  Ref<::Text> playerName, kills, deaths, coins, bricks, energies, bubbleText;
  std::string lasting;         // the id of what stays
  std::string words, picture;  // for a while
};
