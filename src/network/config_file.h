#pragma once

#include <map>
#include <string>

// Settings as people write them into files. Whatever can't be understood is passed over, line by line.
using Settings = std::map<std::string, std::string>;

Settings read_lines(const std::string& text);                             // KEY=VALUE, perhaps in quotes
Settings read_section(const std::string& text, const std::string& name);  // typed values below [name]
