/*
 * Accepts connections on a free local port and runs a test's function for each on a thread of its
 * own, with TLS if a certificate is given. That function talks through a Peer, in raw bytes or in
 * HTTP answers and WebSocket frames built on them. The server owns the peers and their threads;
 * its accepting thread adds them under a lock, and its destructor cuts and joins them. Blocking
 * calls end by an exception when the connection goes, which the peer's thread catches.
 */
#pragma once

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/sha.h>
#include <openssl/x509v3.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/write.hpp>
#include <list>
#include <mutex>
#include <thread>

// A server on this machine that plays whatever a network can do wrong. It speaks in plain bytes, so that a
// test can say what no library would.
namespace local {

namespace asio = boost::asio;
using asio::ip::tcp;

// Made anew for each run: an authority, and a server's certificate that it has signed.
struct Certificate {
  std::string authority, server, key;

  // Clients compare the host with the name they connect to. With negative days, down to -9, the
  // server's certificate has already expired but was valid once, as it begins ten days ago.
  explicit Certificate(const std::string& host, int days = 1) {
    EVP_PKEY *const root_key = EVP_EC_gen("P-256"), *const leaf_key = EVP_EC_gen("P-256");
    X509* const root = certificate(
        "Test authority of " + host,
        root_key,
        nullptr,
        root_key,
        NID_basic_constraints,
        "critical,CA:TRUE",
        1);
    X509* const leaf =
        certificate("Test server", leaf_key, root, root_key, NID_subject_alt_name, "DNS:" + host, days);
    authority = pem([&](BIO* out) { PEM_write_bio_X509(out, root); });
    server = pem([&](BIO* out) { PEM_write_bio_X509(out, leaf); });
    key = pem(
        [&](BIO* out) { PEM_write_bio_PrivateKey(out, leaf_key, nullptr, nullptr, 0, nullptr, nullptr); });
    X509_free(leaf), X509_free(root), EVP_PKEY_free(leaf_key), EVP_PKEY_free(root_key);
  }

 private:
  static X509* certificate(
      const std::string& name,
      EVP_PKEY* key,
      X509* signer,
      EVP_PKEY* signing,
      int kind,
      const std::string& value,
      int days) {
    X509* const it = X509_new();
    static int number = 0;
    // 2 stands for version 3, which is the one with extensions.
    X509_set_version(it, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(it), ++number);
    X509_gmtime_adj(X509_getm_notBefore(it), -10L * 24 * 3600);
    X509_gmtime_adj(X509_getm_notAfter(it), days * 24L * 3600);
    X509_set_pubkey(it, key);
    X509_NAME_add_entry_by_txt(
        X509_get_subject_name(it),
        "CN",
        MBSTRING_UTF8,
        reinterpret_cast<const uint8_t*>(name.c_str()),
        -1,
        -1,
        0);
    // Without a signer it names itself as issuer, as a root does.
    X509_set_issuer_name(it, X509_get_subject_name(signer ? signer : it));
    X509_EXTENSION* const extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str());
    X509_add_ext(it, extension, -1);
    X509_EXTENSION_free(extension);
    // Comes last, since the signature covers all that is set above.
    X509_sign(it, signing, EVP_sha256());
    return it;
  }
  static std::string pem(const std::function<void(BIO*)>& write) {
    BIO* const out = BIO_new(BIO_s_mem());
    write(out);
    char* text = nullptr;
    const long size = BIO_get_mem_data(out, &text);
    // The text belongs to the BIO and goes with it, so it's copied first.
    const std::string copy(text, size_t(size));
    BIO_free(out);
    return copy;
  }
};

// The server's end of one connection, on a thread of its own. As soon as the server or the client goes, what
// waits here throws.
class Peer {
 public:
  Peer(tcp::socket socket, asio::ssl::context* tls) : _socket(std::move(socket)) {
    if (tls) _tls.emplace(_socket, *tls);
  }
  // Kept out of the constructor, which runs under the server's lock, since a slow client could
  // block here.
  void handshake() {
    if (_tls) _tls->handshake(asio::ssl::stream_base::server);
  }
  void write(const std::string& bytes) {
    if (_tls)
      asio::write(*_tls, asio::buffer(bytes));
    else
      asio::write(_socket, asio::buffer(bytes));
  }
  std::string read(size_t count) {
    std::string bytes(count, 0);
    if (_tls)
      asio::read(*_tls, asio::buffer(bytes));
    else
      asio::read(_socket, asio::buffer(bytes));
    return bytes;
  }
  // Goes byte by byte, so that nothing after the empty line is taken away from the next read.
  std::string read_head() {
    std::string head;
    while (!head.ends_with("\r\n\r\n")) head += read(1);
    return head;
  }
  // Left only by the exception that read() throws at the connection's end.
  void wait_until_gone() {
    while (true) read(1);
  }
  // Only shuts the socket down, which wakes a read or write that waits in another thread. It may
  // have gone already, so errors don't matter.
  void cut() {
    boost::system::error_code ignored;
    _socket.shutdown(tcp::socket::shutdown_both, ignored);
  }

  void answer(int status, const std::string& body, const std::string& headers = "") {
    write(
        "HTTP/1.1 " + std::to_string(status) + " Whatever\r\nContent-Length: " + std::to_string(body.size()) +
        "\r\n" + headers + "\r\n" + body);
  }

  // Agrees to a WebSocket, and returns the head of the request for it.
  std::string open_socket() {
    const std::string head = read_head(), name = "Sec-WebSocket-Key: ";
    const size_t begin = head.find(name) + name.size();
    // The answer to a WebSocket request is the client's key with the standard's fixed text behind
    // it, hashed with SHA-1 and written in Base64.
    const std::string key =
        head.substr(begin, head.find('\r', begin) - begin) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    // 20 bytes of hash become 28 characters and a closing zero, which the conversion to a string
    // below relies on.
    uint8_t hash[SHA_DIGEST_LENGTH], accept[2 * SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const uint8_t*>(key.data()), key.size(), hash);
    EVP_EncodeBlock(accept, hash, sizeof hash);
    write(
        "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: "
        "Upgrade\r\nSec-WebSocket-Accept: " +
        std::string(reinterpret_cast<char*>(accept)) + "\r\n\r\n");
    return head;
  }
  enum Kind { TEXT = 1, CLOSE = 8, PING = 9, PONG = 10 };
  // The high bit marks a complete message. Sizes from 126 on follow in two bytes, so 300 is sent
  // as 126, 1, 44; content can have up to 65'535 bytes. A server's frames carry no mask.
  void say(Kind kind, const std::string& content) {
    std::string frame = {char(0x80 | kind)};
    if (content.size() < 126)
      frame += char(content.size());
    else
      frame += {126, char(content.size() >> 8), char(content.size())};
    write(frame + content);
  }
  void say_close(int code, const std::string& reason) {
    // The code goes first, high byte ahead: 1000 is 3, 232.
    say(CLOSE, std::string{char(code >> 8), char(code)} + reason);
  }
  // Expects a masked frame, as clients send them, of at most 65'535 bytes.
  std::pair<Kind, std::string> hear() {
    const std::string start = read(2);
    size_t size = start[1] & 127;
    if (size == 126) {
      const std::string more = read(2);
      // Without the casts a byte above 127 could count as negative and spoil the size.
      size = uint8_t(more[0]) << 8 | uint8_t(more[1]);
    }
    const std::string mask = read(4);
    std::string content = read(size);
    for (size_t i = 0; i < size; ++i) content[i] ^= mask[i % 4];
    return {Kind(start[0] & 15), content};
  }

 private:
  tcp::socket _socket;
  // Refers to _socket, so it's declared after it, and a Peer has to stay where it was made.
  std::optional<asio::ssl::stream<tcp::socket&>> _tls;
};

class Server {
 public:
  explicit Server(std::function<void(Peer&)> serve, const Certificate* certificate = nullptr)
      : _serve(std::move(serve)) {
    if (certificate) {
      _tls.emplace(asio::ssl::context::tls_server);
      _tls->use_certificate(asio::buffer(certificate->server), asio::ssl::context::pem);
      _tls->use_private_key(asio::buffer(certificate->key), asio::ssl::context::pem);
    }
    // Starts last, when the TLS context that the thread reads is complete.
    _accepting = std::thread([this] { accept_all(); });
  }
  ~Server() {
    {
      // Released before the joins, because accept_all() needs the lock to see _over and return.
      const std::lock_guard lock(_mutex);
      _over = true;
      for (Peer& peer : _peers) peer.cut();
    }
    boost::system::error_code ignored;
    tcp::socket(_io).connect(_acceptor.local_endpoint(), ignored);  // wakes accept_all()
    _accepting.join();
    // No thread can be added any more once the accepting one has ended.
    for (std::thread& thread : _threads) thread.join();
  }

  std::string address(const std::string& scheme, const std::string& path = "/") const {
    return scheme + "://localhost:" + std::to_string(_acceptor.local_endpoint().port()) + path;
  }

 private:
  void accept_all() {
    while (true) {
      // Waits without the lock, or the destructor could never take it.
      tcp::socket socket = _acceptor.accept();
      const std::lock_guard lock(_mutex);
      if (_over) return;
      Peer& peer = _peers.emplace_back(std::move(socket), _tls ? &*_tls : nullptr);
      _threads.emplace_back([this, &peer] {
        try {
          peer.handshake();
          _serve(peer);
        } catch (const boost::system::system_error&) {  // the other side has gone
        }
        // Shows the client the end as soon as the test's function returns, though the Peer itself
        // stays until the server goes.
        peer.cut();
      });
    }
  }

  const std::function<void(Peer&)> _serve;
  asio::io_context _io;
  std::optional<asio::ssl::context> _tls;
  // Port 0 lets the system choose a free one, which address() then asks for.
  tcp::acceptor _acceptor{_io, {asio::ip::address_v4::loopback(), 0}};
  std::mutex _mutex;
  bool _over = false;
  // A list, since its elements keep their place while others are added and the threads hold
  // references to them.
  std::list<Peer> _peers;
  std::list<std::thread> _threads;
  std::thread _accepting;
};

}  // namespace local
