/*
 * Feeds small XML texts to the parser and compares the events it reports with an expected trace.
 * The fixture gives the parser a delegator that writes start, end and text events into one string,
 * and its helpers clear that string first, so a trace belongs to a single document. The tests read
 * a writable buffer in place, then input that is malformed or breaks off, and last constant data
 * and a file name.
 */
#include "engine/files/SAXParser.h"

#include <gtest/gtest.h>

#include <string>

namespace {

/// Writes down what it is told, as in "<a x=1>text</a>".
struct Notes : engine::SAXDelegator {
    void startElement(void*, const char* name, const char** atts) override {
        text += std::string("<") + name;
        // The list holds name and value pairs and ends with a null name, so atts itself must not
        // be null even for an element without attributes.
        for (; *atts; atts += 2)
            text += std::string(" ") + atts[0] + "=" + atts[1];
        text += ">";
    }
    void endElement(void*, const char* name) override { text += std::string("</") + name + ">"; }
    void textHandler(void*, const char* characters, std::size_t length) override {
        // The brackets show where one text event ends and the next begins.
        text += "[" + std::string(characters, length) + "]";
    }
    std::string text;
};

struct SAXParser : testing::Test {
    SAXParser() { parser.setDelegator(&notes); }
    // Taken by value because the parser gets a writable buffer and may change it.
    bool parseIntrusive(std::string xml) {
        notes.text.clear();
        return parser.parseIntrusive(xml.data(), xml.size());
    }
    bool parse(const std::string& xml) {
        notes.text.clear();
        return parser.parse(xml.data(), xml.size());
    }
    engine::SAXParser parser;
    Notes notes;
};

} // namespace

TEST_F(SAXParser, readsInPlace) {
    const struct {
        const char* xml;
        const char* notes;
    } cases[] = {
        {"<a x='1' y = \"it's\">hi</a>", "<a x=1 y=it's>[hi]</a>"},
        {"<a/><b x='1'/>", "<a></a><b x=1></b>"},
        {"<a> b </a>", "<a>[ b ]</a>"},
        {"<a>\n <b>1</b>\n 2<b/></a>\n", "<a><b>[1]</b>[\n 2]<b></b></a>"},
        {"<a x='&quot;&#x3042;'>&lt;&#65;&#x42;&unknown;&</a>", "<a x=\"\u3042>[<AB&unknown;&]</a>"},
        {"<a></b>", "<a></a>"},
        {"\xEF\xBB\xBF<?xml version='1.0'?><!DOCTYPE a [<!ELEMENT a ANY>]><!-- <b> --><a><![CDATA[<c>]]></a>",
         "<a></a>"},
    };
    for (const auto& [xml, expected] : cases) {
        EXPECT_TRUE(parseIntrusive(xml)) << xml;
        EXPECT_EQ(notes.text, expected);
    }
    std::string unbounded = "<a>b</a>";
    notes.text.clear();
    // With the length 0 the text is read up to its terminating zero.
    EXPECT_TRUE(parser.parseIntrusive(unbounded.data(), 0));
    EXPECT_EQ(notes.text, "<a>[b]</a>");
}

TEST_F(SAXParser, stopsAtTheFirstFault) {
    const struct {
        const char* xml;
        const char* notes;
    } cases[] = {
        {"text<a/>", ""},
        {"<a>text", "<a>[text]"},
        {"<a x='1'", "<a x=1>"},
        {"<a x", ""},
        {"<a x=1>", ""},
        {"<a x='1>", ""},
        {"< a>", ""},
        {"<a><!-- ", "<a>"},
        {"<!DOCTYPE a [>", ""},
        {"<a>&#65</a>", "<a>"},
        {"<a>&#1114112;</a>", "<a>"},
        {"<a>&#x100000041;</a>", "<a>"},
    };
    for (const auto& [xml, expected] : cases) {
        EXPECT_FALSE(parseIntrusive(xml)) << xml;
        EXPECT_EQ(notes.text, expected);
    }

    std::string deep;
    for (int i = 0; i < 100000; ++i)
        deep += "<a>";
    EXPECT_FALSE(parseIntrusive(deep));
}

TEST_F(SAXParser, readsDocuments) {
    EXPECT_TRUE(parse("<?xml version='1.0'?><a x='1'><!-- b --><c/>d &amp; <![CDATA[<e>]]></a>"));
    EXPECT_EQ(notes.text, "<a x=1><c></c>[d & ][<e>]</a>");
    // The in-place reader accepts this mismatched end tag, as its cases show.
    EXPECT_FALSE(parse("<a></b>"));
    EXPECT_FALSE(parse(""));
    EXPECT_FALSE(parser.parse("missing.xml"));
}
