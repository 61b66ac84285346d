/*
 * Stores one value of a type chosen at run time in a union with a type tag, and converts between
 * the simple types. Scalars lie in the union itself, while strings and containers are heap objects
 * that the value owns through a pointer. The tag says which member is live, so reset(), clear()
 * and the move assignment keep the two in step. Other assignments end in setScalar() or
 * setOwned(), whereas a move takes the pointer over. Copying a container copies its elements
 * through the same assignments, which makes copies deep.
 */
#include "engine/base/Value.h"

#include "engine/base/Assert.h"
#include "engine/base/TextToNumber.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <utility>

namespace engine {

// Other static objects may use these whatever the order of initialisation.
constinit const Value Value::Null{};
constinit const ValueVector ValueVectorNull;
// The map has no constexpr constructor, so constinit is not possible; priority 101 constructs it
// before static objects that have no priority.
__attribute__((init_priority(101))) const ValueMap ValueMapNull;
__attribute__((init_priority(101))) const ValueMapIntKey ValueMapIntKeyNull;

Value::Value(std::string content) {
    *this = std::move(content);
}
Value::Value(ValueVector content) {
    *this = std::move(content);
}
Value::Value(ValueMap content) {
    *this = std::move(content);
}
Value::Value(ValueMapIntKey content) {
    *this = std::move(content);
}

template <class T>
Value& Value::setScalar(Type type, T Field::*member, T content) {
    reset(type);
    _field.*member = content;
    return *this;
}

// The content comes by value: its source may live inside the container that this value is about to give up.
template <class T>
Value& Value::setOwned(Type type, T* Field::*member, T content) {
    reset(type);
    *(_field.*member) = std::move(content);
    return *this;
}

Value& Value::operator=(unsigned char content) {
    return setScalar(Type::BYTE, &Field::byteVal, content);
}
Value& Value::operator=(int content) {
    return setScalar(Type::INTEGER, &Field::intVal, content);
}
Value& Value::operator=(unsigned int content) {
    return setScalar(Type::UNSIGNED, &Field::unsignedVal, content);
}
Value& Value::operator=(float content) {
    return setScalar(Type::FLOAT, &Field::floatVal, content);
}
Value& Value::operator=(double content) {
    return setScalar(Type::DOUBLE, &Field::doubleVal, content);
}
Value& Value::operator=(bool content) {
    return setScalar(Type::BOOLEAN, &Field::boolVal, content);
}
// Null counts as empty text, because building a std::string from a null pointer is undefined.
Value& Value::operator=(const char* content) {
    return *this = std::string(content ? content : "");
}
Value& Value::operator=(std::string content) {
    return setOwned(Type::STRING, &Field::stringVal, std::move(content));
}
Value& Value::operator=(ValueVector content) {
    return setOwned(Type::VECTOR, &Field::vectorVal, std::move(content));
}
Value& Value::operator=(ValueMap content) {
    return setOwned(Type::MAP, &Field::mapVal, std::move(content));
}
Value& Value::operator=(ValueMapIntKey content) {
    return setOwned(Type::INT_KEY_MAP, &Field::intKeyMapVal, std::move(content));
}

Value& Value::operator=(const Value& other) {
    // The by-value parameters copy the content before this value gives anything up, so assigning
    // an element of its own container works, as does self-assignment.
    switch (other._type) {
    case Type::STRING:
        return *this = *other._field.stringVal;
    case Type::VECTOR:
        return *this = *other._field.vectorVal;
    case Type::MAP:
        return *this = *other._field.mapVal;
    case Type::INT_KEY_MAP:
        return *this = *other._field.intKeyMapVal;
    default:
        // The scalar types share these 64 bits, so one copy serves them all, and NONE with its
        // zero bits too.
        return setScalar(other._type, &Field::bits, other._field.bits);
    }
}

Value& Value::operator=(Value&& other) noexcept {
    if (this == &other)
        return *this;
    // The other value may sit inside the container held here. Emptying it first, and clearing this
    // value only afterwards, keeps its content from being deleted with that container.
    const Field field = std::exchange(other._field, Field());
    const Type type = std::exchange(other._type, Type::NONE);
    clear();
    _field = field;
    _type = type;
    return *this;
}

void Value::reset(Type type) {
    if (type == _type)
        return;
    clear();
    switch (type) {
    case Type::STRING:
        _field.stringVal = new std::string;
        break;
    case Type::VECTOR:
        _field.vectorVal = new ValueVector;
        break;
    case Type::MAP:
        _field.mapVal = new ValueMap;
        break;
    case Type::INT_KEY_MAP:
        _field.intKeyMapVal = new ValueMapIntKey;
        break;
    default:
        break;
    }
    // Set last: if new throws, the value remains NONE with zero bits, and the destructor has
    // nothing to delete.
    _type = type;
}

void Value::clear() {
    switch (_type) {
    case Type::STRING:
        delete _field.stringVal;
        break;
    case Type::VECTOR:
        delete _field.vectorVal;
        break;
    case Type::MAP:
        delete _field.mapVal;
        break;
    case Type::INT_KEY_MAP:
        delete _field.intKeyMapVal;
        break;
    default:
        break;
    }
    _field.bits = 0;
    _type = Type::NONE;
}

static const char* const ONLY_BASE_TYPES =
    "Only base type (bool, string, float, double, int) could be converted";

double Value::asDouble() const {
    ENGINE_ASSERT(_type < Type::VECTOR, ONLY_BASE_TYPES);
    switch (_type) {
    case Type::BYTE:
        return _field.byteVal;
    case Type::INTEGER:
        return _field.intVal;
    case Type::UNSIGNED:
        return _field.unsignedVal;
    case Type::FLOAT:
        return _field.floatVal;
    case Type::DOUBLE:
        return _field.doubleVal;
    case Type::BOOLEAN:
        return _field.boolVal;
    case Type::STRING:
        return utils::atof(_field.stringVal->c_str());
    default:
        return 0;
    }
}

/// Without the fraction; 0 for a number that no integer can hold.
std::int64_t Value::asInteger() const {
    // Text is read as a whole number directly and not through asDouble(), so "1e3" gives 1 here
    // but 1000 as a double.
    if (_type == Type::STRING)
        return std::strtol(_field.stringVal->c_str(), nullptr, 10);
    const double number = asDouble();
    // Casting a double that the target cannot hold is undefined, so the limit of 2^63 is checked
    // first. The comparison also fails for NaN, which becomes 0. A value of -2.7 becomes -2.
    return std::abs(number) < 0x1p63 ? static_cast<std::int64_t>(number) : 0;
}

unsigned char Value::asByte() const {
    // Keeps the low eight bits: 300 gives 44 and -1 gives 255.
    return static_cast<unsigned char>(asInteger());
}

int Value::asInt() const {
    if (_type == Type::UNSIGNED)
        ENGINE_ASSERT(_field.unsignedVal < std::numeric_limits<int>::max(),
                      "Can only convert values < INT_MAX");
    return static_cast<int>(asInteger());
}

unsigned int Value::asUnsignedInt() const {
    if (_type == Type::INTEGER)
        ENGINE_ASSERT(_field.intVal >= 0, "Only values >= 0 can be converted to unsigned");
    return static_cast<unsigned int>(asInteger());
}

bool Value::asBool() const {
    // Text is compared, not parsed, so "0.0" is true although the number 0.0 is false.
    if (_type == Type::STRING)
        return *_field.stringVal != "0" && *_field.stringVal != "false";
    return asDouble() != 0;
}

static std::string fixedPoint(double number, int decimals) {
    char text[400]; // the largest double has 309 digits before the point
    // to_chars ignores the locale and writes no terminator, so the string is built from the start
    // and the returned end. With 16 decimals, a sign and the point, the longest text has 327
    // characters.
    return {text, std::to_chars(text, std::end(text), number, std::chars_format::fixed, decimals).ptr};
}

std::string Value::asString() const {
    ENGINE_ASSERT(_type < Type::VECTOR, ONLY_BASE_TYPES);
    switch (_type) {
    case Type::BYTE:
        // A byte gives the character with that code, not its digits: 65 becomes "A".
        return std::string(1, static_cast<char>(_field.byteVal));
    case Type::INTEGER:
        return std::to_string(_field.intVal);
    case Type::UNSIGNED:
        return std::to_string(_field.unsignedVal);
    case Type::FLOAT:
        return fixedPoint(_field.floatVal, 7);
    case Type::DOUBLE:
        return fixedPoint(_field.doubleVal, 16);
    case Type::BOOLEAN:
        return _field.boolVal ? "true" : "false";
    case Type::STRING:
        return *_field.stringVal;
    default:
        return "";
    }
}

const ValueVector& Value::asValueVector() const {
    ENGINE_ASSERT(_type == Type::VECTOR, "The value type isn't Type::VECTOR");
    return *_field.vectorVal;
}

const ValueMap& Value::asValueMap() const {
    ENGINE_ASSERT(_type == Type::MAP, "The value type isn't Type::MAP");
    return *_field.mapVal;
}

const ValueMapIntKey& Value::asIntKeyMap() const {
    ENGINE_ASSERT(_type == Type::INT_KEY_MAP, "The value type isn't Type::INT_KEY_MAP");
    return *_field.intKeyMapVal;
}

ValueVector& Value::asValueVector() {
    // The const overload does the check; casting const away is valid because this value is not
    // const itself.
    return const_cast<ValueVector&>(std::as_const(*this).asValueVector());
}
ValueMap& Value::asValueMap() {
    return const_cast<ValueMap&>(std::as_const(*this).asValueMap());
}
ValueMapIntKey& Value::asIntKeyMap() {
    return const_cast<ValueMapIntKey&>(std::as_const(*this).asIntKeyMap());
}

/// Whether the second map has every entry of the first.
template <class AnyMap>
static bool isPartOf(const AnyMap& part, const AnyMap& whole) {
    // Entries are looked up by key, as equal maps may iterate in different orders. Elements
    // compare through Value::operator==, so nested maps follow the same rule.
    return std::all_of(part.begin(), part.end(), [&](const auto& entry) {
        const auto counterpart = whole.find(entry.first);
        return counterpart != whole.end() && entry.second == counterpart->second;
    });
}

bool Value::operator==(const Value& other) const {
    if (this == &other)
        return true;
    if (_type != other._type)
        return false;
    switch (_type) {
    case Type::FLOAT:
        // The tolerance is absolute: 1e-8 and 2e-8 count as equal, while from 2 upward
        // neighbouring floats lie farther apart than epsilon, so only identical numbers can match
        // there.
        return std::abs(_field.floatVal - other._field.floatVal) <= std::numeric_limits<float>::epsilon();
    case Type::DOUBLE:
        return std::abs(_field.doubleVal - other._field.doubleVal) <= std::numeric_limits<double>::epsilon();
    case Type::STRING:
        return *_field.stringVal == *other._field.stringVal;
    case Type::VECTOR:
        return *_field.vectorVal == *other._field.vectorVal;
    case Type::MAP:
        return isPartOf(*_field.mapVal, *other._field.mapVal);
    case Type::INT_KEY_MAP:
        return isPartOf(*_field.intKeyMapVal, *other._field.intKeyMapVal);
    default:
        // Integers of 32 bits fit a double exactly, so nothing is lost in the comparison; two NONE
        // values compare as 0 and 0.
        return asDouble() == other.asDouble();
    }
}

namespace {

void describe(const Value& value, std::size_t depth, std::string& text);

void describeEntry(const std::string& name, const Value& value, std::size_t depth, std::string& text) {
    text.append(depth, '\t').append(name).append(": ");
    describe(value, depth, text);
}

void describe(const Value& value, std::size_t depth, std::string& text) {
    const Value::Type type = value.getType();
    if (type < Value::Type::VECTOR) {
        text.append(value.asString()).append("\n");
        return;
    }
    // A nested container follows "name: ", so its bracket moves to a line of its own.
    if (depth > 0)
        text += '\n';
    text.append(depth, '\t').append(type == Value::Type::VECTOR ? "[\n" : "{\n");
    if (type == Value::Type::VECTOR) {
        std::size_t index = 0;
        for (const Value& element : value.asValueVector())
            describeEntry(std::to_string(index++), element, depth + 1, text);
    } else if (type == Value::Type::MAP) {
        for (const auto& [key, element] : value.asValueMap())
            describeEntry(key, element, depth + 1, text);
    } else {
        for (const auto& [key, element] : value.asIntKeyMap())
            describeEntry(std::to_string(key), element, depth + 1, text);
    }
    text.append(depth, '\t').append(type == Value::Type::VECTOR ? "]\n" : "}\n");
}

} // namespace

std::string Value::getDescription() const {
    // A vector holding the integer 5 gives an empty line, then "[", then a tab with "0: 5", then
    // "]", each on its own line.
    std::string text = "\n";
    describe(*this, 0, text);
    return text;
}

} // namespace engine
