#include "analyser/accessory/TornquilAccessoryDevice.h"

const int TornquilAccessoryDevice::VENDOR_ID = USB_FAMILY_VENDOR;
const int TornquilAccessoryDevice::PARTNER_VENDOR_ID = USB_PARTNER_VENDOR;
const int TornquilAccessoryDevice::PARTNER_PRODUCT_ID = USB_PARTNER_PRODUCT;
