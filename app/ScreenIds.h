#pragma once

// A screen's number is its place in its scene's list of screens, a popup's its place in the one list of
// popups. Plain enumerations, since both travel as numbers.

enum ESplashScreens { SPLASH = 0, LOGIN_SPLASH = 1, FTUECUTSCENES = 2 };
