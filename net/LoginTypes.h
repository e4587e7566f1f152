#pragma once

#include "base/Record.h"

// Stored and sent by name.
enum class ELoginType { GUEST, FACEBOOK, GOOGLE, NONE, FACEBOOK_AND_GOOGLE, APPLE, FACEBOOK_AND_APPLE };
ENUM_NAMES(ELoginType, GUEST, FACEBOOK, GOOGLE, NONE, FACEBOOK_AND_GOOGLE, APPLE, FACEBOOK_AND_APPLE)

// What a request's Authorization header carries.
enum class EAuthType { None, AuthToken, Client, Bearer };

enum class SOCKET_STATE { None, Connected, Disconnected, Reconnecting, Error };
ENUM_NAMES(SOCKET_STATE, None, Connected, Disconnected, Reconnecting, Error)

// How far an account's deletion has gone.
enum class ACCOUNT_STATE { NONE, REQUESTED, DELETED, BLOCKED, REVOKED };
ENUM_NAMES(ACCOUNT_STATE, NONE, REQUESTED, DELETED, BLOCKED, REVOKED)
