/*
 * Checks how bytes are enciphered and sealed, how files are written whole, and how TwinFile keeps
 * a text in two copies that mend each other. The file tests work in a TestFolder of their own and
 * spoil files by hand between the calls. Those that provoke failures silence the log first and set
 * it back to Info at the end, since the level is shared by the whole process.
 */
#include <gtest/gtest.h>

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"
#include "base/TwinFile.h"
#include "tests/TestFolder.h"

namespace {

struct Stamp {
  int64_t at = 0;
  RECORD(at)
};

TEST(Cipher, OnlyTheRightKeyOpens) {
  std::string key(32, 'k'), iv(16, 'i');
  auto bytes = Encipher("hello", key, iv);
  EXPECT_EQ(Decipher(*bytes, key, iv), "hello");
  // Encipher's bytes carry no promise that a wrong key is noticed, so the test asks just that the
  // text doesn't come back. Seal's do notice a change, as shown below.
  EXPECT_NE(Decipher(*bytes, std::string(32, 'x'), iv), "hello");
  EXPECT_FALSE(Encipher("hello", "short", iv));
  // Nine bytes are no whole number of 16-byte blocks.
  EXPECT_FALSE(Decipher("no blocks", key, iv));
  auto sealed = Seal("secret", key);
  EXPECT_EQ(Unseal(*sealed, key), "secret");
  sealed->back() ^= 1;
  EXPECT_FALSE(Unseal(*sealed, key)) << "a changed byte is noticed";
  EXPECT_EQ(ToHex(Sha256("abc")).substr(0, 16), "ba7816bf8f01cfea");
}

TEST(Files, AreWholeOrNotThere) {
  TestFolder folder;
  std::string path = folder + "/deep/file";
  EXPECT_FALSE(Files::Read(path));
  EXPECT_TRUE(Files::Write(path, "one"));
  EXPECT_TRUE(Files::Write(path, "two", true));
  EXPECT_EQ(Files::Read(path), "two");
  // One entry means that no temporary file is left beside the target.
  EXPECT_EQ(Files::List(folder + "/deep").size(), 1u);
  Files::PutAside(path);
  EXPECT_FALSE(Files::Has(path));
  EXPECT_FALSE(Files::Write("/proc/none/x", "x"));
  for (const char* bad : {"..", "a/b", "", "..\\x"}) EXPECT_FALSE(Files::Inside(folder, bad)) << bad;
}

TEST(Files, WhatStandsInTheirPlaceIsKeptAside) {
  Log::SetLevel(Log::Level::None);
  TestFolder folder;
  // In turn a folder stands where the file belongs, a folder stands where its ".new" belongs, and
  // a link points to itself.
  for (std::string path : {folder + "/folder", folder + "/beside", folder + "/shut"}) {
    std::string inTheWay = path.ends_with("beside") ? path + ".new" : path;
    if (path.ends_with("shut"))
      std::filesystem::create_symlink(path, path);  // a file that nobody can open, not even root
    else
      Files::Write(inTheWay + "/letter", "dear");
    bool isUnreadable = false;
    // A folder in the way counts as no file at all; just the link counts as a file that can't be
    // read.
    EXPECT_FALSE(Files::Read(path, &isUnreadable));
    EXPECT_EQ(isUnreadable, path.ends_with("shut")) << path;
    EXPECT_FALSE(Files::Load<Stamp>(path));
    EXPECT_TRUE(Files::Save(path, Stamp{7})) << path;
    EXPECT_EQ(Files::Load<Stamp>(path)->at, 7) << path;
    if (!path.ends_with("shut")) {
      EXPECT_EQ(Files::Read(inTheWay + ".damaged/letter"), "dear");
    }
  }
  EXPECT_TRUE(std::filesystem::is_symlink(folder + "/shut.damaged"));
  Log::SetLevel(Log::Level::Info);
}

// Tells TwinFile whether a text without a checksum may be taken over. It accepts one exact text,
// so a single changed letter is refused.
bool IsWord(const std::string& text) {
  return text == "old word";
}

TEST(TwinFile, OutlivesAnyDamageToOneCopy) {
  Log::SetLevel(Log::Level::None);
  TestFolder folder;
  std::string path = folder + "/kept", copy = path + ".copy";
  TwinFile::Write(path, "the word");
  const std::string good = *Files::Read(path);
  for (auto& hit : {path, copy})
    for (size_t i = 0; i < good.size(); ++i)
      for (int change = 0; change < 4; ++change) {
        std::string bad = good;
        if (change < 2)
          bad[i] = char(bad[i] ^ (change ? 0x80 : 1));
        else
          bad = change == 2 ? bad.substr(0, i) : bad.insert(i, "x");
        Files::Write(hit, bad);
        ASSERT_EQ(TwinFile::Read(path, IsWord), "the word") << hit << " at " << i;
        ASSERT_EQ(Files::Read(hit), good) << "it is mended";
      }
  // Killed between the two, the newer one counts; what was half written doesn't.
  Files::Write(path, TwinFile::WithSum("newer"));
  Files::Write(copy + ".new", "new");
  EXPECT_EQ(TwinFile::Read(path, IsWord), "newer");
  EXPECT_EQ(Files::Read(copy), Files::Read(path));

  // Neither has a valid checksum and IsWord refuses both, so there is nothing to return.
  Files::Write(path, "x");
  Files::Write(copy, "y");
  EXPECT_FALSE(TwinFile::Read(path, IsWord));
  EXPECT_EQ(Files::Read(path + ".damaged"), "x") << "it may still be rescued";
  Log::SetLevel(Log::Level::Info);
}

TEST(TwinFile, TakesOverWhatHadNoChecksumAndBeginsNothingAnewOverWhatItCantRead) {
  Log::SetLevel(Log::Level::None);
  TestFolder folder;
  std::string path = folder + "/kept";
  Files::Write(path, "old word");
  EXPECT_EQ(TwinFile::Read(path, IsWord), "old word");
  // IsWord refuses the changed letter, so the answer has to come from the copy that the read
  // before made.
  Files::Write(path, "old wOrd");
  EXPECT_EQ(TwinFile::Read(path, IsWord), "old word") << "now there is a copy";
  for (std::string place : {path, path + ".copy"}) {
    std::filesystem::remove(place);
    std::filesystem::create_symlink(place, place);
  }
  // Two files that exist but can't be opened are not the same as none: returning nothing would let
  // a caller begin anew over them.
  EXPECT_THROW((void)TwinFile::Read(path, IsWord), TwinFile::Unreadable);
  EXPECT_TRUE(std::filesystem::is_symlink(path));
  std::filesystem::remove(path + ".copy");
  Files::Write(path + ".copy", TwinFile::WithSum("old word"));
  // One readable copy is enough, though the link still stands at path.
  EXPECT_EQ(TwinFile::Read(path, IsWord), "old word");
  Log::SetLevel(Log::Level::Info);
}

}  // namespace
