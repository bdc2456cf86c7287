#pragma once

// Models and sounds stay loaded for the next who shows or plays them. Who needs his own only for a while frees here all
// whose names begin so, once nobody uses them any more; they are read again when they are next wanted.
void ForgetModels(std::string_view beginning);
void ForgetSounds(std::string_view beginning);
