#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

class Value;
using ValueVector = std::vector<Value>;
using ValueMap = std::unordered_map<std::string, Value>;
using ValueMapIntKey = std::unordered_map<int, Value>;

extern const ValueVector ValueVectorNull;
extern const ValueMap ValueMapNull;
extern const ValueMapIntKey ValueMapIntKeyNull;

/// A value whose kind is known at run time only, as property lists hold them. Copies are deep.
class Value {
public:
    enum class Type : std::int32_t {
        NONE,
        BYTE,
        INTEGER,
        UNSIGNED,
        FLOAT,
        DOUBLE,
        BOOLEAN,
        STRING,
        VECTOR,
        MAP,
        INT_KEY_MAP
    };

    static const Value Null;

    constexpr Value() = default;
    explicit Value(unsigned char content) { *this = content; }
    explicit Value(int content) { *this = content; }
    explicit Value(unsigned int content) { *this = content; }
    explicit Value(float content) { *this = content; }
    explicit Value(double content) { *this = content; }
    explicit Value(bool content) { *this = content; }
    explicit Value(const char* content) { *this = content; }
    explicit Value(std::string content);
    explicit Value(ValueVector content);
    explicit Value(ValueMap content);
    explicit Value(ValueMapIntKey content);
    Value(const Value& other) { *this = other; }
    Value(Value&& other) noexcept { *this = std::move(other); }
    ~Value() { clear(); }
    Value& operator=(Value&& other) noexcept;

    // A string or container already held stays in its place and takes over the new content.
    Value& operator=(unsigned char content);
    Value& operator=(int content);
    Value& operator=(unsigned int content);
    Value& operator=(float content);
    Value& operator=(double content);
    Value& operator=(bool content);
    Value& operator=(const char* content);
    Value& operator=(std::string content);
    Value& operator=(ValueVector content);
    Value& operator=(ValueMap content);
    Value& operator=(ValueMapIntKey content);
    Value& operator=(const Value& other);

    /// Becomes an empty value of another type; a value that has the type already stays as it is.
    void reset(Type type);
    void clear();

    Type getType() const { return _type; }
    bool isNull() const { return _type == Type::NONE; }

    // Numbers, booleans and text convert into each other; containers do not.
    unsigned char asByte() const;
    int asInt() const;
    unsigned int asUnsignedInt() const;
    float asFloat() const { return static_cast<float>(asDouble()); }
    double asDouble() const;
    /// Of all texts only "0" and "false" are false.
    bool asBool() const;
    std::string asString() const;

    // The value must be of that type.
    ValueVector& asValueVector();
    const ValueVector& asValueVector() const;
    ValueMap& asValueMap();
    const ValueMap& asValueMap() const;
    ValueMapIntKey& asIntKeyMap();
    const ValueMapIntKey& asIntKeyMap() const;

    /// Types must match too. A map equals another that has all its entries, and perhaps more.
    bool operator==(const Value& other) const;

    /// Many lines, for logs.
    std::string getDescription() const;

private:
    union Field {
        std::uint64_t bits = 0;
        unsigned char byteVal;
        int intVal;
        unsigned int unsignedVal;
        float floatVal;
        double doubleVal;
        bool boolVal;
        std::string* stringVal;
        ValueVector* vectorVal;
        ValueMap* mapVal;
        ValueMapIntKey* intKeyMapVal;
    };

    template <class T>
    Value& setScalar(Type type, T Field::*member, T content);
    template <class T>
    Value& setOwned(Type type, T* Field::*member, T content);
    std::int64_t asInteger() const;

    Field _field;
    Type _type = Type::NONE;
};

} // namespace engine
