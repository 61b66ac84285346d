/*
 * Covers the variant type: conversion between its scalars, deep copies and moves, assignment from
 * inside its own container, comparison and printed form. Tables pair a value with its expected
 * results; conversions that must stop the process run as death tests.
 */
#include "engine/base/Value.h"

#include <gtest/gtest.h>

#include <utility>

using namespace engine;

namespace {

// Built before main, perhaps before the engine's own static objects.
const ValueMap builtEarly = [] {
    // The order in which static objects of different source files are built is not fixed, so the
    // shared constants must be ready when first used. Otherwise this would copy from unbuilt
    // containers.
    ValueMap map = ValueMapNull;
    map["null"] = Value::Null;
    map["vector"] = ValueVectorNull;
    map["numbers"] = ValueMapIntKeyNull;
    map["numbers"].asIntKeyMap()[1] = 2;
    return map;
}();

} // namespace

TEST(Value, sharedConstantsServeStaticObjects) {
    ASSERT_EQ(builtEarly.size(), 3u);
    EXPECT_EQ(builtEarly.at("numbers").asIntKeyMap().at(1).asInt(), 2);
}

TEST(Value, convertsScalarsIntoEachOther) {
    const struct {
        Value value;
        // Keeps the low 8 bits: 300 - 256 = 44, and -2.9 is cut to -2, which gives 254.
        int byte;
        int integer;
        // Negative doubles and texts wrap around: -2 becomes 4294967296 - 2 = 4294967294. A
        // negative int stops the process instead, as a death test below shows. 1e30 fits no
        // integer and gives 0.
        unsigned int unsignedInteger;
        double number;
        // Of the texts here only exactly "0" and "false" are false. "FALSE" is true, and so is the
        // empty text made from a null pointer.
        bool boolean;
        // Floats print 7 decimals and doubles 16, so -2.9 shows its binary rounding.
        const char* text;
    } cases[] = {
        {Value(), 0, 0, 0, 0, false, ""},
        {Value(static_cast<unsigned char>(65)), 65, 65, 65, 65, true, "A"},
        {Value(300), 44, 300, 300, 300, true, "300"},
        {Value(7u), 7, 7, 7, 7, true, "7"},
        {Value(1.5f), 1, 1, 1, 1.5, true, "1.5000000"},
        {Value(-2.9), 254, -2, 4294967294, -2.9, true, "-2.8999999999999999"},
        {Value(1e30), 0, 0, 0, 1e30, true, "1000000000000000019884624838656.0000000000000000"},
        {Value(true), 1, 1, 1, 1, true, "true"},
        {Value("12.5abc"), 12, 12, 12, 12.5, true, "12.5abc"},
        {Value("-1"), 255, -1, 4294967295, -1, true, "-1"},
        {Value("0"), 0, 0, 0, 0, false, "0"},
        {Value("false"), 0, 0, 0, 0, false, "false"},
        {Value("FALSE"), 0, 0, 0, 0, true, "FALSE"},
        {Value(static_cast<const char*>(nullptr)), 0, 0, 0, 0, true, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.value.getDescription());
        EXPECT_EQ(c.value.asByte(), c.byte);
        EXPECT_EQ(c.value.asInt(), c.integer);
        EXPECT_EQ(c.value.asUnsignedInt(), c.unsignedInteger);
        EXPECT_EQ(c.value.asDouble(), c.number);
        // Each expected number is exact as a double, and the float result must equal its rounding.
        EXPECT_EQ(c.value.asFloat(), static_cast<float>(c.number));
        EXPECT_EQ(c.value.asBool(), c.boolean);
        EXPECT_EQ(c.value.asString(), c.text);
    }
}

TEST(Value, conversionsThatLoseTheValueStopTheProcess) {
    // An empty pattern accepts whatever message is printed; only the death counts.
    EXPECT_DEATH(Value(ValueMap()).asInt(), "");
    // The largest int is already refused when it comes from an unsigned value.
    EXPECT_DEATH(Value(2147483647u).asInt(), "");
    EXPECT_DEATH(Value(-1).asUnsignedInt(), "");
    EXPECT_DEATH(Value(1).asValueMap(), "");
}

TEST(Value, copiesAreDeepAndMovesLeaveNothing) {
    Value original(ValueVector{Value("a"), Value(ValueMap{{"k", Value(1)}})});
    Value copy = original;
    // Changes a map two levels down. A copy that shared its containers would change the original
    // too.
    copy.asValueVector()[1].asValueMap()["k"] = 2;
    EXPECT_EQ(original.asValueVector()[1].asValueMap()["k"].asInt(), 1);

    const Value moved = std::move(copy);
    // A moved-from value is null and not just empty, so it has lost its type as well.
    EXPECT_TRUE(copy.isNull());
    EXPECT_EQ(moved.asValueVector()[1].asValueMap().at("k").asInt(), 2);
}

TEST(Value, takesContentFromItsOwnContainer) {
    const ValueVector elements{Value("text"), Value(5), Value(ValueVector{Value("inner")})};
    for (std::size_t i = 0; i < elements.size(); ++i) {
        Value copied(elements);
        // The source sits inside the container that the assignment destroys, so its content must
        // be taken out first. The loop tries this with a text, a number and a nested vector.
        copied = copied.asValueVector()[i];
        EXPECT_EQ(copied, elements[i]);

        Value moved(elements);
        // The same with a move, where the element gives up its content before its container goes.
        moved = std::move(moved.asValueVector()[i]);
        EXPECT_EQ(moved, elements[i]);
    }
}

TEST(Value, keepsItsContainerWhenAssignedAnotherOfThatType) {
    Value value(ValueMap{{"old", Value(1)}});
    const ValueMap& held = value.asValueMap();
    value = ValueMap{{"new", Value(2)}};
    // Assigning a map to a value that holds one reuses the container, so references taken earlier
    // stay valid and see the new entries.
    EXPECT_EQ(&held, &value.asValueMap());
    EXPECT_EQ(held.count("new"), 1u);
}

TEST(Value, comparesTypeAndContent) {
    const auto map = [](ValueMap entries) { return Value(std::move(entries)); };
    // Types must match, so 1 and 1u differ. Floats tolerate a gap of 1e-7 but not 3e-7, while
    // doubles 1e-15 apart already differ. Maps are compared by the keys on the left: {a} equals
    // {a, b}, but {a, b} does not equal {a}, so swapping the sides can change the answer.
    const struct {
        Value left;
        Value right;
        bool equal;
    } cases[] = {
        {Value(), Value::Null, true},
        {Value(1), Value(1u), false},
        {Value(0.1f), Value(0.1f + 1e-7f), true},
        {Value(0.1f), Value(0.1f + 3e-7f), false},
        {Value(0.1), Value(0.1 + 1e-15), false},
        {Value("a"), Value("a"), true},
        {Value(ValueVector{Value(1), Value(2)}), Value(ValueVector{Value(1)}), false},
        {map({{"a", Value(1)}}), map({{"a", Value(1)}, {"b", Value(1)}}), true},
        {map({{"a", Value(1)}, {"b", Value(1)}}), map({{"a", Value(1)}}), false},
        {map({{"a", Value(1)}}), map({{"a", Value(2)}}), false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.left == c.right, c.equal) << c.left.getDescription() << c.right.getDescription();
}

TEST(Value, describesNestedContainers) {
    // The description is framed by newlines, so a null value prints just those two.
    EXPECT_EQ(Value().getDescription(), "\n\n");
    const Value value(
        ValueVector{Value(1), Value(ValueMap{{"k", Value("a")}}), Value(ValueMapIntKey{{7, Value(true)}})});
    // A nested container starts on a new line, one tab deeper than the one around it, so its label
    // ends with a blank. Vector elements are labelled by index, map entries by key.
    EXPECT_EQ(value.getDescription(), "\n[\n"
                                      "\t0: 1\n"
                                      "\t1: \n\t{\n\t\tk: a\n\t}\n"
                                      "\t2: \n\t{\n\t\t7: true\n\t}\n"
                                      "]\n");
}
