/** One handler that runs the element's own first, then ours. */
export const both =
  <Event>(own: ((event: Event) => void) | undefined, ours: (event: Event) => void) =>
  (event: Event) => {
    own?.(event)
    ours(event)
  }
