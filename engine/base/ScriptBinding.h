#pragma once

namespace engine {

class Ref;

/// The part of a script engine that objects and assertions report to.
class ScriptBinding {
public:
    /// Null while there is no script engine. Its manager installs it and keeps it alive.
    static ScriptBinding* getInstalled() { return s_installed; }
    static void install(ScriptBinding* binding) { s_installed = binding; }

    virtual ~ScriptBinding() = default;

    /// 0: no scripting; 1 and 2: the two kinds of binding.
    virtual int getScriptKind() = 0;
    virtual void removeObjectBinding(Ref* object) = 0;
    /// The last reference is gone; the object is deleted next.
    virtual void onObjectReleased(Ref* object) = 0;
    /// True when the script side took over the report of a failed assertion.
    virtual bool takeAssertion(const char* message) = 0;

private:
    static inline ScriptBinding* s_installed = nullptr;
};

/// True when a script engine took over the report of a failed assertion.
inline bool engine_assert_script_compatible(const char* message) {
    ScriptBinding* script = ScriptBinding::getInstalled();
    return script && script->takeAssertion(message);
}

} // namespace engine
