/*
 * Listens to the chat of an online match and shows what arrives at the seat it comes from.
 * Everything enters through OnChat, which filters a message and then turns it into a popup, an
 * emoji or flying gifts; written lines also go into the match's history. Emojis and gifts are
 * copies of templates made with this object, and each copy runs its own timed routine that ends by
 * destroying it. Their sounds wait separately in PlayLater, so picture and sound fit together only
 * through the delays that SoundManager holds.
 */
#include "match/board/SeatChat.h"

#include <algorithm>

#include "app/BlockedPlayers.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameConfig.h"
#include "app/PreferenceKeys.h"
#include "app/Settings.h"
#include "app/SoundManager.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "match/BoardController.h"
#include "match/MatchChat.h"
#include "match/TheMatch.h"
#include "match/online/OnlineEventReceiver.h"

COMPONENT(SeatChat);
COMPONENT(EmojiAnimObj);
COMPONENT(GiftAnimObj);

void SeatChat::OnStart() {
  if (auto receiver = OnlineEventReceiver::Instance()) receiver->onChat += Handler(this, &SeatChat::OnChat);
}

void SeatChat::OnChat(const InGameChatResponse& chat) {
  auto table = BoardController::Instance();
  Player* sender = table->board.Find(chat.sender);
  if (!sender) return;
  // Runs ahead of the block checks, so the coins of a blocked sender stay up to date as well.
  if (chat.coins && !table->board.IsSelf(sender->id)) table->HolderOf(sender->id).UpdateCoins(*chat.coins);
  BlockedPlayers blocked;
  // Gifts part from the rest here: they have a block check of their own, don't heed isChatDisable,
  // and reach neither the history nor RESULT_CHAT.
  if (chat.type == EChatMsgType::GIFT) {
    if (!blocked.IsGiftBlocked(chat.sender)) Give(sender->id, chat);
    return;
  }
  if (blocked.IsChatBlocked(chat.sender)) return;
  if (Of<Settings>().isChatDisable) return;
  // A QUICK index without a text is dropped before the history, which would otherwise keep a line
  // with nothing to show.
  if (chat.type == EChatMsgType::QUICK && QuickText(chat.index).empty()) return;
  AddToChatHistory(chat);
  PlayerHolder& seat = table->HolderOf(sender->id);
  if (chat.type == EChatMsgType::QUICK) seat.DisplayChatPopup(QuickText(chat.index));
  if (chat.type == EChatMsgType::LIVE) seat.DisplayChatPopup(chat.msg);
  if (chat.type == EChatMsgType::EMOJI) SayEmoji(sender->id, chat.index);
  // What is said about the result is shown there.
  if (chat.type > EChatMsgType::LIVE) EventManager::Instance()->ExecuteEvent(EClientEvent::RESULT_CHAT, chat);
}

void SeatChat::AddToChatHistory(const InGameChatResponse& chat) {
  auto& match = TheMatch();
  if (chat.type != EChatMsgType::LIVE && chat.type != EChatMsgType::QUICK) return;
  match.InGameChatHistory.push_back(chat);
  EventManager::Instance()->ExecuteEvent(EClientEvent::GROUP_CHAT);
  // A LIVE line causes no write of its own. The list is saved whole, though, so the next QUICK
  // line stores it too.
  if (chat.type == EChatMsgType::LIVE) return;
  ChatHistoryData history{match.roomTableId.tableId, match.InGameChatHistory};
  Of<Device>().Protected().Set(NameOf(EKey::CHAT), ToJson(history));
}

void SeatChat::SayEmoji(int seat, int id) {
  constexpr int kLong = 5;
  if (id < 0 || id >= int(Of<MatchChat>().emojiConfig.allEmojiList.size())) return;
  auto emoji = Of<Templates>().Copy<EmojiAnimObj>("Emoji", Object());
  emoji->PerformAnimation(id, &BoardController::Instance()->HolderOf(seat).profilePic->Object());
  auto& delays = SoundManager::Instance()->EmojiSfxDelay;
  // An id past the end of the delays sounds without delay: with 4 entries, id 6 gets 0.
  PlayLater(id < int(delays.size()) ? delays[size_t(id)] : 0, int(EGameSfx::EMOJI), id,
            id == kLong ? 1.4 : 1.7);
}

void SeatChat::Give(int from, const InGameChatResponse& chat) {
  auto& gifts = TheConfig().gift;
  if (std::ranges::find(gifts, chat.index, &GiftData::id) == gifts.end()) {
    Log::Warning("there is no gift {}", chat.index);
    return;
  }
  auto table = BoardController::Instance();
  for (auto& player : table->board.player) {
    bool isHere = table->board.SeatOf(player).status != EPlayerState::LEFT;
    // When sent to all, everybody gets a copy except the sender and those who have left. Otherwise
    // only a matching _userId counts, whatever the state of that seat.
    bool gets = chat.sendAll ? player.id != from && isHere : player.data._userId == chat.receiverId;
    if (!gets) continue;
    auto gift = Of<Templates>().Copy<GiftAnimObj>("Gift", Object());
    gift->PerformAnimation(chat.index, table->HolderOf(from).profilePic->Object(),
                           table->HolderOf(player.id).profilePic->Object());
  }
  auto& delays = SoundManager::Instance()->GiftSfxDelay;
  // Stands after the loop, so one message sounds once however many gifts fly.
  PlayLater(chat.index < int(delays.size()) ? delays[size_t(chat.index)] : 0, int(EGameSfx::GIFT), chat.index,
            0);
}

Routine SeatChat::PlayLater(double delay, int effect, int clip, double stopDelay) {
  co_await Seconds(delay);
  // Read after the wait, so that switching the sound off in the meantime still silences it.
  if (Of<Settings>().sfxOn)
    SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX3, EGameSfx(effect), clip,
                                             stopDelay);
}

// Takes 0.35 + 2.6 + 0.25 = 3.2 seconds in all. Each wait is as long as the motions started just
// before it; a shorter one would let the next scaling begin while they still run.
Routine EmojiAnimObj::PerformAnimation(int emoji, Ref<SceneObject> sender) {
  constexpr double kGrows = 0.35, kStays = 2.6, kGoes = 0.25;
  constexpr int kSwings = 7;
  SceneObject& shown = Object();
  Get<Image>()->SetArt("emojis/" + std::to_string(emoji));
  shown.SetWorldPosition(sender->WorldPosition());
  shown.SetScale(0);
  ScaleTo(shown, 1, kGrows).With(Ease::OutBack);
  co_await Seconds(kGrows);
  PunchRotation(shown, 16, kStays, kSwings);
  PunchScale(shown, 0.18f, kStays, kSwings);
  co_await Seconds(kStays);
  ScaleTo(shown, 0, kGoes).With(Ease::InBack);
  co_await Seconds(kGoes);
  shown.Destroy();
}

void GiftAnimObj::PerformAnimation(int gift, SceneObject& sender, SceneObject& receiver) {
  Get<Image>()->SetArt("gifts/" + std::to_string(gift));
  Object().SetWorldPosition(sender.WorldPosition());
  Fly(&receiver);
}

// Takes 0.5 + 0.8 + 1.2 + 5 + 0.25 = 7.75 seconds if no later gift replaces it. The move into the
// corner has no wait of its own: it uses the first 0.5 of the 5 seconds of kStays, so the gift
// rests there for 4.5.
Routine GiftAnimObj::Fly(Ref<SceneObject> receiver) {
  constexpr double kGrows = 0.5, kFlies = 0.8, kDances = 1.2, kStays = 5, kGoes = 0.25;
  constexpr float kKept = 0.42f;
  constexpr Vec2 kCorner{-58, 52};
  SceneObject& gift = Object();
  gift.SetScale(0);
  ScaleTo(gift, 1, kGrows).With(Ease::OutBack);
  co_await Seconds(kGrows);
  JumpWorldTo(gift, receiver->WorldPosition(), 160, kFlies).With(Ease::InOutSine);
  TurnTo(gift, gift.WorldPosition().x < receiver->WorldPosition().x ? -360 : 360, kFlies)
      .With(Ease::InOutSine);
  co_await Seconds(kFlies);
  gift.SetRotation(0);
  PunchScale(gift, 0.45f, kDances, 4);
  PunchRotation(gift, 14, kDances, 5);
  co_await Seconds(kDances);
  // It stays a while at the corner of the picture, in place of the last one.
  for (auto& last : gift.Parent()->AllBelow<GiftAnimObj>())
    if (last->liesAt == receiver) last->Object().Destroy();
  liesAt = receiver;
  MoveWorldTo(gift, receiver->WorldPosition() + kCorner, kGrows).With(Ease::InOutQuad);
  ScaleTo(gift, kKept, kGrows).With(Ease::InOutQuad);
  co_await Seconds(kStays);
  ScaleTo(gift, 0, kGoes).With(Ease::InBack);
  co_await Seconds(kGoes);
  gift.Destroy();
}
