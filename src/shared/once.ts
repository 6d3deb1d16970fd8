/**
 * Builds what only some work needs on first use. So are the platform's language tools: the first of each kind costs the
 * start of the window some ten milliseconds.
 */
export const once = <T>(build: () => T): (() => T) => {
  let built: { value: T } | undefined
  return () => {
    built ??= { value: build() }
    return built.value
  }
}
