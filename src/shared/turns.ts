/** Makes functions of which each call begins when those before it have ended, however they ended. */
export const createTurns = () => {
  let last: Promise<unknown> | undefined

  return <Args extends unknown[], T>(act: (...args: Args) => Promise<T>) =>
    (...args: Args): Promise<T> => {
      const begin = () => act(...args)
      // At once if nothing is before it.
      const own = last ? last.then(begin, begin) : begin()
      const end = () => {
        if (last === own) last = undefined
      }
      last = own
      own.then(end, end)
      return own
    }
}

export type Turns = ReturnType<typeof createTurns>
