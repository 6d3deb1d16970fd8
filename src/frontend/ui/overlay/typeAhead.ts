/**
 * The index that typed letters lead to, searching from `current` on and around; -1 when nothing begins with them.
 * More letters narrow the match down, the same letter again goes to the next one.
 */
export const findTyped = (labels: readonly string[], typed: string, current: number) => {
  const letters = typed.toLowerCase()
  const repeated = [...letters].every((letter) => letter === letters[0])
  const wanted = repeated ? letters.slice(0, 1) : letters
  const start = repeated ? current + 1 : Math.max(current, 0)
  const order = labels.map((_, offset) => (start + offset) % labels.length)
  return order.find((at) => labels[at]?.toLowerCase().startsWith(wanted)) ?? -1
}

const pause = 700

type KeyPress = Pick<KeyboardEvent, 'key' | 'timeStamp'>

/** Collects letters typed in quick succession. */
export const createTypeAhead = () => {
  let typed = ''
  let last = 0
  return ({ key, timeStamp }: KeyPress, labels: readonly string[], current: number) => {
    typed = timeStamp - last > pause ? key : typed + key
    last = timeStamp
    // A busy page takes its time to show a match: the pause begins when the user can see it.
    setTimeout(() => {
      last = performance.now()
    })
    return findTyped(labels, typed, current)
  }
}
