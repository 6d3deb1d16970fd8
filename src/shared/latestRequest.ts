/** Of requests that overtake each other, the one made last wins. */
export const createLatestRequest = () => {
  let last = 0

  /** Returns a function that tells whether no other request has begun since. */
  const watch = (): (() => boolean) => {
    const own = last
    return () => own === last
  }

  return {
    watch,
    /** Takes the place of all earlier requests. */
    begin: (): (() => boolean) => {
      last += 1
      return watch()
    },
  }
}
