#include "core/errors/unanswered.h"

#include "core/errors/api_exception.h"

namespace core {

bool isRefusal(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const ApiException& answer) {
    return answer.statusCode && *answer.statusCode >= 400 && *answer.statusCode < 500;
  } catch (const std::exception& worded) {
    // Whoever gave a refusal better words keeps it inside.
    const auto* outer = dynamic_cast<const std::nested_exception*>(&worded);
    return outer && outer->nested_ptr() && isRefusal(outer->nested_ptr());
  } catch (...) {
    return false;
  }
}

}  // namespace core
