#include <gtest/gtest.h>

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Text.h"
#include "tests/TestFolder.h"

namespace {

TEST(Cipher, OnlyTheRightKeyOpens) {
  std::string key(32, 'k'), iv(16, 'i');
  auto bytes = Encipher("hello", key, iv);
  EXPECT_EQ(Decipher(*bytes, key, iv), "hello");
  EXPECT_NE(Decipher(*bytes, std::string(32, 'x'), iv), "hello");
  EXPECT_FALSE(Encipher("hello", "short", iv));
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
  EXPECT_EQ(Files::List(folder + "/deep").size(), 1u);
  Files::PutAside(path);
  EXPECT_FALSE(Files::Has(path));
  EXPECT_FALSE(Files::Write("/proc/none/x", "x"));
  for (const char* bad : {"..", "a/b", "", "..\\x"}) EXPECT_FALSE(Files::Inside(folder, bad)) << bad;
}

}  // namespace
