#pragma once

// Models and sounds stay loaded for their next use. These free all whose names begin so, for somebody who needed them
// only for a while; no such model may be in use any more. They are read again when they are next wanted.
void ForgetModels(std::string_view beginning);
void ForgetSounds(std::string_view beginning);
