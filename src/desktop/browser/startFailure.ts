/**
 * Turns a failed browser start into one sentence that names the cause and a remedy. The system's
 * error code is looked at first, then the output is searched for known complaints, and failing
 * that the last telling line of the output is quoted. A second check works on the product string
 * of a browser and throws when its major version is too old. This phrase is shared by the messages
 * and is worded to follow "or" in mid-sentence.
 */
const ANOTHER_BROWSER = 'name another Chromium, Chrome or Edge in TESSAREL_BROWSER'

/**
 * The first match wins, so order matters: "SingletonLock: File exists" must come before the
 * general "Failed to create … SingletonLock", which fits the same line and would blame the
 * folder's permissions. The first capture group becomes `detail`; for "Failed to create
 * /data/browser/SingletonLock" that is "/data/browser".
 */
const CAUSES: [pattern: RegExp, explain: (detail: string) => string][] = [
  [
    /Missing X server|cannot open display|platform failed to initialize/i,
    () => 'The browser found no display for its window. Start the program from a desktop session.',
  ],
  [
    /error while loading shared libraries: ([^:\s]+)/,
    (library) => `The browser lacks the library ${library}. Install it with the system's package manager.`,
  ],
  [
    /Opening in existing browser session|SingletonLock: File exists/,
    () => 'The browser still runs from an earlier start. Close its window and start the program again.',
  ],
  [
    /in use by another .+ on another computer \((.+?)\)/,
    (computer) =>
      `The window's profile belongs to a program on the computer "${computer}". End that one; if there is none, ` +
      'remove "SingletonLock" from the folder "window" in the data folder. Then start the program again.',
  ],
  [
    /Failed to create (.+)[/\\]SingletonLock/,
    (folder) =>
      `The browser may not write to ${folder}. Make that folder writable, or ${ANOTHER_BROWSER} ` +
      '(one installed as a snap cannot write there).',
  ],
]

/** What browsers print on the way down, after the line that tells the reason. */
const AFTERMATH = /[:/](zygote|dbus)\/|unexpected operator$|^#\d+ |^\s*r\w+: |stack trace|^Received signal/

/** One line for the user: why the browser did not start, and what to do next. */
export const explainStartFailure = (
  executable: string,
  errorCode: string | undefined,
  output: string,
): string => {
  if (errorCode === 'ENOENT')
    return `The browser "${executable}" was not found. Install Chromium, Chrome or Edge, or ${ANOTHER_BROWSER}.`

  if (errorCode === 'EACCES')
    return `The browser "${executable}" is no program that you may run. Make it one, or ${ANOTHER_BROWSER}.`

  for (const [pattern, explain] of CAUSES) {
    const match = pattern.exec(output)
    // Patterns without a capture group leave `match[1]` undefined; their explanations ignore the
    // argument.
    if (match) return explain(match[1] ?? '')
  }

  // The last line left after the filter counts as the reason, stripped of its bracketed log
  // prefix: "[1:1:…cc:130] No usable sandbox!" becomes "No usable sandbox!". If no line is left,
  // `reason` is undefined and the message falls back to the error code, then to a fixed phrase.
  const reason = output
    .split('\n')
    .filter((line) => line.trim() && !AFTERMATH.test(line))
    .at(-1)
    ?.replace(/^\[[^\]]*\] */, '')
    .trim()
  return `The browser "${executable}" did not start (${reason ?? errorCode ?? 'it gave no reason'}). Mend that, or ${ANOTHER_BROWSER}.`
}

/** The page is built for this version and later ones. */
const OLDEST_VERSION = 120

/** `product`: such as "Chrome/156.0.8078.159". */
export const refuseOldBrowser = (product: string): void => {
  const version = Number(/\/(\d+)/.exec(product)?.[1])
  if (version < OLDEST_VERSION)
    throw new Error(
      `${product} is too old for the window, which needs version ${OLDEST_VERSION}. Update it, or ${ANOTHER_BROWSER}.`,
    )
}
