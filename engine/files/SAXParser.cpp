/*
 * Feeds XML to a delegator in two ways. parse has tinyxml2 build the whole document and then walks
 * it, so a malformed one is refused before anything is reported. parseIntrusive lets
 * InPlaceXmlReader report while it reads, so calls made before a fault stand. Both dereference the
 * delegator, which must be set first.
 */
#include "engine/files/SAXParser.h"

#include "engine/base/Assert.h"
#include "engine/base/Data.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/InPlaceXmlReader.h"

#include <cstring>
#include <tinyxml2.h>
#include <vector>

namespace engine {

namespace {

/// Walks a document and reports it.
class DocumentVisitor : public tinyxml2::XMLVisitor {
public:
    DocumentVisitor(SAXDelegator& delegator, void* context) : _delegator(delegator), _context(context) {}

    bool VisitEnter(const tinyxml2::XMLElement& element, const tinyxml2::XMLAttribute* attribute) override {
        std::vector<const char*> attributes;
        for (; attribute; attribute = attribute->Next())
            attributes.insert(attributes.end(), {attribute->Name(), attribute->Value()});
        // Added even without attributes, so the delegator can look for the null pointer. The array
        // lives only for this call; the strings belong to the document.
        attributes.push_back(nullptr);
        _delegator.startElement(_context, element.Name(), attributes.data());
        // Returning true makes the walk go on to the children and siblings.
        return true;
    }
    bool VisitExit(const tinyxml2::XMLElement& element) override {
        _delegator.endElement(_context, element.Name());
        return true;
    }
    // tinyxml2 treats CDATA sections as text, so they are reported here too.
    bool Visit(const tinyxml2::XMLText& text) override {
        _delegator.textHandler(_context, text.Value(), std::strlen(text.Value()));
        return true;
    }

private:
    SAXDelegator& _delegator;
    void* _context;
};

} // namespace

bool SAXParser::init(const char*) {
    return true;
}

bool SAXParser::parse(const char* xmlData, std::size_t dataLength) {
    tinyxml2::XMLDocument document;
    if (document.Parse(xmlData, dataLength) != tinyxml2::XML_SUCCESS)
        return false;
    DocumentVisitor visitor(*_delegator, this);
    return document.Accept(&visitor);
}

bool SAXParser::parse(const std::string& filename) {
    const Data data = FileUtils::getInstance()->getDataFromFile(filename);
    // The bytes need to last only for this call, since tinyxml2 parses its own copy.
    return !data.isNull() &&
           parse(reinterpret_cast<const char*>(data.getBytes()), static_cast<std::size_t>(data.getSize()));
}

bool SAXParser::parseIntrusive(char* xmlData, std::size_t dataLength) {
    ENGINE_ASSERT(xmlData, "");
    try {
        InPlaceXmlReader(xmlData, dataLength, *_delegator, this).read();
        return true;
    } catch (const InPlaceXmlReader::Error& error) {
        // The position is a view into the caller's buffer that runs to the end of the text, so it
        // is cut to 100 bytes and copied to get the NUL byte that the log format needs.
        constexpr std::size_t enoughToFindIt = 100;
        log("engine: SAXParser: Error parsing xml: %s at %s", error.what(),
            std::string(error.where.substr(0, enoughToFindIt)).c_str());
        return false;
    }
}

} // namespace engine
