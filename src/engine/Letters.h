#pragma once

// Without what stands around it: spaces, tabs and line ends, unless told otherwise.
std::string Trim(std::string_view text, std::string_view around = " \t\r\n");

std::string LowerCase(std::string text);
