#pragma once

// The text without the spaces, tabs and line ends around it, or without other characters.
std::string Trim(std::string_view text, std::string_view around = " \t\r\n");

std::string LowerCase(std::string text);
