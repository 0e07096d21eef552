/*
 * Checks with two tables how read_url() splits a URL and which texts it refuses.
 */
#include "engine/net/url.h"

#include <gtest/gtest.h>

using engine::inside::read_url;

TEST(Url, is_taken_apart) {
  // The first two fields go in, the others are expected. `scheme` is the unencrypted name, and the
  // form with an s sets `encrypted`. A missing port becomes 80 or 443, a missing path becomes a
  // slash, so "?c=d" gives "/?c=d", and an IPv6 host loses its brackets.
  const struct {
    const char *text, *scheme;
    bool encrypted;
    const char *host, *port, *target;
  } cases[] = {
      {"http://a.b", "http", false, "a.b", "80", "/"},
      {"https://a.b?c=d", "http", true, "a.b", "443", "/?c=d"},
      {"wss://a-1.b_2:8443/x%20y?z=@:/?", "ws", true, "a-1.b_2", "8443", "/x%20y?z=@:/?"},
      {"ws://[::1]:9/", "ws", false, "::1", "9", "/"},
      {"http://127.0.0.1:65535/a", "http", false, "127.0.0.1", "65535", "/a"},
  };
  for (const auto& it : cases) {
    SCOPED_TRACE(it.text);
    const auto url = read_url(it.text, it.scheme);
    // An ASSERT, since the lines below read through `url`.
    ASSERT_TRUE(url);
    EXPECT_EQ(url->encrypted, it.encrypted);
    EXPECT_EQ(url->host, it.host);
    EXPECT_EQ(url->port, it.port);
    EXPECT_EQ(url->target, it.target);
  }
}

TEST(Url, is_refused_when_anything_in_it_is_odd) {
  using namespace std::string_literals;
  for (const std::string& text :
       {""s,
        "http"s,
        "http://"s,
        "http:///x"s,
        "a.b/x"s,
        "//a.b"s,
        "HTTP://a.b"s,
        "ws://a.b"s,
        " http://a.b"s,
        "http://a.b "s,
        "http://a b/"s,
        "http://me@a.b/"s,
        "http://a.b/#top"s,
        "http://a.b/\r\nX: y"s,
        "http://a.b\r\n"s,
        "http://a.b/\0x"s,
        "http://a.b/São"s,
        "http://a.b/%"s,
        "http://a.b/%4"s,
        "http://a.b/%4z"s,
        "http://a..b"s,
        "http://.a"s,
        "http://a.b:"s,
        "http://a.b:0"s,
        "http://a.b:65536"s,
        "http://a.b:8o"s,
        "http://a.b:-1"s,
        "http://a.b:1:2"s,
        "http://::1/"s,
        "http://[::1"s,
        "http://[::1]x"s,
        "http://[]"s,
        "http://[a.b]"s,
        "http://[fe80::1%25lo]"s,
        "http://a.b\\c"s,
        "http://a.b/" + std::string(10'000, 'x')})
    EXPECT_FALSE(read_url(text, "http")) << text;
}
