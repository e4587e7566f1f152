#pragma once

#include <string>

class Image;

// Shows a player's picture, by what their record says of it: an avatar's number, somebody's id at Facebook,
// or an address.
void GetProfileImageByPImg(const std::string& pImg, Image& image);
// That of the player at this device.
void SetPlayerProfilePic(Image& image);
