#pragma once

#include "engine/base/Name.h"
#include "engine/base/Value.h"

#include <cstring>
#include <span>
#include <tuple>
#include <vector>

namespace tess {

// The sender, time and networked object of a remote call.
struct CallInfo;

// The members that may make a remote call: the client that runs the networked object, the master, either, or any member.
enum class From : uint8_t { owner, master, ownerOrMaster, anyone };

// A member function that is called by name with values.
class Method {
public:
    template<class T, class R, class Holder, class... Parameters>
    static Method of(Name name, R (Holder::*function)(Parameters...)) {
        return Method(name, function, &invoke<T, R, R (Holder::*)(Parameters...), Parameters...>,
                      kindsOf(static_cast<std::tuple<std::decay_t<Parameters>...>*>(nullptr)));
    }
    template<class T, class R, class Holder, class... Parameters>
    static Method of(Name name, R (Holder::*function)(Parameters...) const) {
        return Method(name, function, &invoke<T, R, R (Holder::*)(Parameters...) const, Parameters...>,
                      kindsOf(static_cast<std::tuple<std::decay_t<Parameters>...>*>(nullptr)));
    }

    Name name;
    From from = From::owner;    // used for remote calls only
    bool isForAll = false;      // remote calls that didn't go to all members are dropped

    // Throws WrongKind when an argument doesn't fit. A function without parameters accepts any message and ignores its data;
    // for all others, missing arguments are empty values and surplus ones are an error.
    void call(Referable& self, std::span<const Value> arguments, Value* result = nullptr) const {
        invoke_(*this, self, arguments, nullptr, result);
    }
    void call(Referable& self, std::span<const Value> arguments, const CallInfo& info) const {
        invoke_(*this, self, arguments, &info, nullptr);
    }

    // True when the arguments have exactly the parameters' types, also in their widths. Calls from other clients need this.
    bool takes(std::span<const Value> arguments) const;

private:
    static constexpr uint8_t anyKind = 255;
    using Invoke = void (*)(const Method&, Referable&, std::span<const Value>, const CallInfo*, Value* result);

    template<class Function>
    Method(Name name, Function function, Invoke invoke, std::vector<uint8_t> kinds)
        : name(name), invoke_(invoke), kinds_(std::move(kinds)) {
        static_assert(sizeof function <= sizeof function_);
        std::memcpy(function_, &function, sizeof function);
    }

    template<class T>
    static uint8_t kindOf() {
        if constexpr (std::is_same_v<T, Value>)
            return anyKind;
        else
            return static_cast<uint8_t>(Value(T{}).kind());
    }
    template<class... Parameters>
    static std::vector<uint8_t> kindsOf(std::tuple<Parameters...>*) {
        std::vector<uint8_t> kinds;
        (
            [&] {
                if constexpr (!std::is_same_v<Parameters, CallInfo>) kinds.push_back(kindOf<Parameters>());
            }(),
            ...);
        return kinds;
    }

    template<class Parameter>
    static decltype(auto) argument(std::span<const Value> arguments, size_t index, const CallInfo* info) {
        using T = std::decay_t<Parameter>;
        static const Value none;
        const Value& value = index < arguments.size() ? arguments[index] : none;
        if constexpr (std::is_same_v<T, CallInfo>)
            return *info;
        else if constexpr (std::is_same_v<T, Value>)
            return value;
        else
            return value.as<T>();
    }

    template<class T, class R, class Function, class... Parameters>
    static void invoke(const Method& method, Referable& self, std::span<const Value> arguments, const CallInfo* info,
                       Value* result) {
        Function function;
        std::memcpy(&function, method.function_, sizeof function);
        T& target = static_cast<T&>(self);
        if constexpr (sizeof...(Parameters) > 0) {
            if (arguments.size() > method.kinds_.size()) throwTooMany(arguments.size(), method.kinds_.size());
        }
        auto run = [&]<size_t... i>(std::index_sequence<i...>) -> R {
            return (target.*function)(argument<Parameters>(arguments, i, info)...);
        };
        if constexpr (std::is_void_v<R>) {
            run(std::index_sequence_for<Parameters...>());
        } else {
            std::decay_t<R> answer = run(std::index_sequence_for<Parameters...>());
            if constexpr (fitsValue<std::decay_t<R>>) {
                if (result) *result = std::move(answer);
            } else if constexpr (requires { acceptResult(self, answer); }) {
                acceptResult(self, answer);    // other results have functions of their own: routines start
            }
        }
    }
    [[noreturn]] static void throwTooMany(size_t given, size_t taken);

    Invoke invoke_;
    std::vector<uint8_t> kinds_;
    alignas(void*) std::byte function_[2 * sizeof(void*)];
};

}
