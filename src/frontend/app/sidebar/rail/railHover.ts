const COLD_OPEN_DELAY_MS = 140
const WARM_WINDOW_MS = 280
const CLOSE_GRACE_MS = 160

/**
 * When the bubble beside the rail comes and goes: after a short rest, and then at once for as long as the pointer
 * reads along the rail.
 */
export const createRailHover = <Target>(onShow: (target: Target | undefined) => void) => {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isShown = false
  let closedAt = Number.NEGATIVE_INFINITY

  const stay = () => clearTimeout(timer)
  const after = (delay: number, act: () => void) => {
    stay()
    timer = setTimeout(act, delay)
  }
  const show = (target: Target | undefined) => {
    stay()
    if (isShown && target === undefined) closedAt = Date.now()
    isShown = target !== undefined
    onShow(target)
  }
  const dismiss = () => show(undefined)

  return {
    enter: (target: Target) => {
      if (isShown || Date.now() - closedAt <= WARM_WINDOW_MS) show(target)
      else after(COLD_OPEN_DELAY_MS, () => show(target))
    },
    /** A bubble that is pinned when the grace ends stays. */
    leave: (isPinned: () => boolean) => after(CLOSE_GRACE_MS, () => isPinned() || dismiss()),
    stay,
    dismiss,
  }
}
