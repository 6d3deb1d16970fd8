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

/** Collects letters typed in quick succession. */
export const createTypeAhead = () => {
  let typed = ''
  let last = 0
  return (key: string, labels: readonly string[], current: number) => {
    const now = Date.now()
    typed = now - last > pause ? key : typed + key
    last = now
    return findTyped(labels, typed, current)
  }
}
