import { setImmediate } from 'node:timers/promises'

/** Such work blocks the whole program, so other requests get a turn after this time. */
const STRETCH_MS = 20

/** Works through a long list, at most until `isEnough`, and lets other requests be answered in between. */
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
