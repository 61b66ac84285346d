#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace engine {

/// A function that can go on when another takes its place meanwhile. Copies have a state of their own.
template <class Result, class... Parameters>
class LastingFunction {
public:
    using Function = std::function<Result(Parameters...)>;

    explicit LastingFunction(Function function)
        : _function(std::make_shared<Function>(std::move(function))) {}
    LastingFunction(const LastingFunction& other) : LastingFunction(*other._function) {}
    LastingFunction(LastingFunction&&) noexcept = default;

    Result operator()(Parameters... parameters) const {
        const auto running = _function;
        return (*running)(std::forward<Parameters>(parameters)...);
    }

private:
    std::shared_ptr<Function> _function;
};

/// Calls a callback, which may replace itself or destroy what holds it. One that is not set answers with
/// nothing, false or null.
template <class Result, class... Parameters, class... Arguments>
Result callIfSet(std::function<Result(Parameters...)>& callback, Arguments&&... arguments) {
    using Lasting = LastingFunction<Result, Parameters...>;
    if (!callback)
        return Result();
    if (!callback.template target<Lasting>())
        callback = Lasting(std::move(callback));
    return callback(std::forward<Arguments>(arguments)...);
}

} // namespace engine
