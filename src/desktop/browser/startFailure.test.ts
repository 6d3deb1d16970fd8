/*
 * Feeds `explainStartFailure` sample error codes and printed output and checks the sentence that
 * comes back; no browser is started. The table goes through failed starts by error code, then
 * through known complaints in the output, and ends with the fallback for output that fits no known
 * cause. A separate test covers the version check, whose verdict is a throw or silence.
 */
import { expect, it } from 'vitest'
import { explainStartFailure, refuseOldBrowser } from './startFailure'

// Rows without `code` pass undefined, so the output alone decides. The two "SingletonLock" rows
// with "Failed to create" differ in the reason after it: "File exists" means a running browser,
// "Permission denied" a folder that can't be written. In the last row six of the seven lines are
// aftermath, and the FATAL line remains although its path contains "zygote_host", because the
// filter wants "zygote/".
it.each([
  {
    cause: 'a missing program',
    code: 'ENOENT',
    printed: '',
    says: /"chromium" was not found\. Install .* TESSAREL_BROWSER/,
  },
  {
    cause: 'a file that is no program',
    code: 'EACCES',
    printed: '',
    says: /"chromium" is no program that you may run/,
  },
  {
    cause: 'no display',
    printed:
      '[1:2:1226/050332.6:ERROR:dbus/bus.cc:405] Failed to connect to the bus: no such file\n' +
      '[1:1:1226/050332.6:ERROR:ui/ozone/platform/x11/ozone_platform_x11.cc:257] Missing X server or $DISPLAY\n' +
      '[1:1:1226/050332.6:ERROR:ui/aura/env.cc:253] The platform failed to initialize.  Exiting.\n',
    says: /found no display/,
  },
  {
    cause: 'a missing library',
    printed:
      '/usr/lib/chromium/chromium: error while loading shared libraries: libnss3.so: cannot open shared object file',
    says: /lacks the library libnss3\.so\. Install it/,
  },
  {
    cause: 'a browser that still runs on the same profile',
    printed: 'Opening in existing browser session.\n',
    says: /still runs from an earlier start/,
  },
  {
    cause: 'a hidden browser that still runs on the same profile',
    printed:
      '[1:1:1226/05:ERROR:chrome/browser/process_singleton_posix.cc:349] Failed to create /data/browser/SingletonLock: File exists (17)\n',
    says: /still runs from an earlier start/,
  },
  {
    cause: 'a profile that another computer holds, or this one under its former name',
    printed:
      '[1:1:1226/05:ERROR:chrome/browser/process_singleton_posix.cc:367] The profile appears to be in use by another Chromium process (123) on another computer (laptop.home). Chromium has locked the profile.\n',
    says: /on the computer "laptop\.home".* remove "SingletonLock"/,
  },
  {
    cause: 'a profile that may not be written',
    printed:
      '[1:1:1226/05:ERROR:chrome/browser/process_singleton_posix.cc:349] Failed to create /data/browser/SingletonLock: Permission denied (13)\n' +
      '[1:1:1226/05:ERROR:chrome/app/chrome_main_delegate.cc:624] Failed to create a ProcessSingleton for your profile directory.\n',
    says: /may not write to \/data\/browser\./,
  },
  {
    cause: 'anything else, by the last line that matters',
    printed:
      'chromium: 9: [: 25274634240: unexpected operator\n' +
      '[1:1:1226/05:FATAL:content/browser/zygote_host_impl_linux.cc:130] No usable sandbox! Install chromium-sandbox.\n' +
      '#0 0x55d0c0 (/usr/lib/chromium/chromium+0x55d0bf)\n' +
      '  r8: 0000000000000000  r9: 0000000000000001\n' +
      '[end of stack trace]\n' +
      '[2:2:0100/00:ERROR:content/zygote/zygote_linux.cc:662] write: Broken pipe (32)\n' +
      '[2:2:0100/00:ERROR:dbus/bus.cc:405] Failed to connect to the bus: Could not parse server address\n',
    says: /did not start \(No usable sandbox! Install chromium-sandbox\.\)/,
  },
])('explains $cause in one line', ({ code, printed, says }) => {
  const message = explainStartFailure('chromium', code, printed)
  expect(message).toMatch(says)
  // Browsers print many lines; the user must get a single one, without the rest of the output
  // slipping in.
  expect(message).not.toContain('\n')
})

it('refuses a browser that is too old for the page, by any name', () => {
  expect(() => refuseOldBrowser('Chrome/119.0.6045.199')).toThrow(/too old .* Update it/)
  // 120 is the oldest version accepted, so it marks the boundary. "Unheard" carries no number and
  // passes too. A throw here would fail the test, so no `expect` is needed.
  for (const product of ['Chrome/120.0.1.2', 'HeadlessChrome/156.0.1.2', 'Unheard']) refuseOldBrowser(product)
})
