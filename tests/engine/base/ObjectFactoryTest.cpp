/*
 * Checks that constructing a TInfo records a creator under a name, and that the factory then makes
 * objects by that name. Creators may be plain functions or callbacks.
 */
#include "engine/base/ObjectFactory.h"

#include "engine/base/Ref.h"

#include <gtest/gtest.h>

using engine::ObjectFactory;
using engine::Ref;

namespace {

struct First : Ref {
    static Ref* createInstance() { return new First; }
};
struct Second : Ref {};

} // namespace

TEST(ObjectFactory, makesObjectsByTheFirstRecordOfAName) {
    const ObjectFactory::TInfo first("Thing", &First::createInstance);
    // The name is taken already, so this record must not replace the first.
    const ObjectFactory::TInfo second("Thing", ObjectFactory::CreateCallback([] { return new Second; }));
    const ObjectFactory::TInfo other("Other", ObjectFactory::CreateCallback([] { return new Second; }));

    Ref* thing = ObjectFactory::getInstance()->createObject("Thing");
    EXPECT_NE(dynamic_cast<First*>(thing), nullptr);
    // The caller owns the object made and has to release it.
    thing->release();
    Ref* otherThing = ObjectFactory::getInstance()->createObject("Other");
    EXPECT_NE(dynamic_cast<Second*>(otherThing), nullptr);
    otherThing->release();
    EXPECT_EQ(ObjectFactory::getInstance()->createObject("Unknown"), nullptr);

    // Destroying the factory drops the records too; the next getInstance starts empty, although
    // the TInfo objects still exist.
    ObjectFactory::destroyInstance();
    EXPECT_EQ(ObjectFactory::getInstance()->createObject("Thing"), nullptr);
}
