#pragma once

#include "engine/core/device.h"

// All that the layer asks of the operating system itself. A phone's build replaces this folder and nothing
// else.
namespace engine::system {

std::string program_folder();                        // where the running program lies
std::string player_folder(const std::string& game);  // private to the player; made when it's missing
std::string machine_id();                            // empty: there is none
std::string name();                                  // "Linux"
std::string version();
std::string setting(const char* name);  // from the environment; empty: none
double wall_clock();                    // seconds since 1970
Seconds stopwatch();                    // since some moment; it never jumps
Seconds time_worked();                  // by this thread, without what it had to wait for
Day local_day();
void open_link(const std::string& url);
void prepare_memory();    // first of all: what the game will soon need, in few large pages
void give_back_memory();  // what is free. Systems end the largest program in the background first
// A file's content as it lies on the disk, which it must not leave meanwhile. Null: it's missing or empty.
std::shared_ptr<const std::string_view> mapped(const std::string& path);
void keep_loaded(std::vector<std::string> libraries);  // until the end, by parts of their names

// The content lies on the disk, not only in the system's memory, when these return true.
bool write_through(const std::string& path, std::string_view content);
bool rename_through(const std::string& from, const std::string& to);

}  // namespace engine::system
