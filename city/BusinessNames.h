#pragma once

#include <string>

class Text;

// Shows the name of a business in the player's language.
void SayBusiness(Text& title, const std::string& name);
