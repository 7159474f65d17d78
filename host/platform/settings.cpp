#include <QLocale>

#include "platform/platform.h"

std::uint16_t GetUserDefaultUILanguage() {
  return QLocale::system().uiLanguages().value(0).startsWith("zh") ? 0x04 : 0x09;
}

LONG RegGetValueW(HKEY, LPCWSTR, LPCWSTR, DWORD, DWORD*, void*, DWORD*) { return ERROR_FILE_NOT_FOUND; }
void DwmSetWindowAttribute(HWND, DWORD, const void*, DWORD) {}
