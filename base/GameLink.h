#pragma once

// Links that lead into the game begin so; what they carry follows a "?": "code" is who sent it.
inline constexpr const char* kGameLink = "https://play.varnel.example/";
