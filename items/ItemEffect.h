#pragma once

#include <string>

#include "match/rules/GameTypes.h"

class Image;
class SceneObject;
enum class EquipmentItemType;

// Some items have something that moves: sparks fly from burning dice, feathers from wings. It lies over what
// shows the item, and takes the place of the one before.
void ShowItemEffect(SceneObject& over, EquipmentItemType kind, int id);

// A player's frame round the picture, with what moves about it. The plain one has the seat's colour, or else
// that of the kit's frame named here.
void ShowFrame(Image& frame, int frameId, EColor seat);
void ShowFrame(Image& frame, int frameId, const std::string& plain = "gold");
