/**
 * Builds a value when it is first asked for. The start of the window shouldn't wait for what only some work needs: a
 * single one of the platform's language tools takes it some twenty milliseconds.
 */
export const once = <T>(build: () => T): (() => T) => {
  let built: { value: T } | undefined
  return () => {
    built ??= { value: build() }
    return built.value
  }
}
