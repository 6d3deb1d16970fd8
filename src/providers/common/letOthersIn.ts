import { setImmediate } from 'node:timers/promises'

/** Such work keeps the whole program waiting: after so long the others have their turn. */
const STRETCH_MS = 20

/** Does a long list of short works, or as many as are wanted, and lets other requests be answered in between. */
export const letOthersIn = async <Item>(
  items: Iterable<Item>,
  work: (item: Item) => void,
  isEnough = () => false,
): Promise<void> => {
  let stretchEnd = performance.now() + STRETCH_MS
  for (const item of items) {
    work(item)
    if (isEnough()) return
    if (performance.now() < stretchEnd) continue
    await setImmediate()
    stretchEnd = performance.now() + STRETCH_MS
  }
}
