#include "analyser/AppDelegate.h"

int main() {
    return AppDelegate().run();
}
