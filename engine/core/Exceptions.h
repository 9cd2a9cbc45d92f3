// Caught exceptions as text, for the log.
#pragma once

#include <exception>
#include <string>

namespace engine {

std::string TextOf(std::exception_ptr error);  // "std::runtime_error: what it says"

}  // namespace engine
