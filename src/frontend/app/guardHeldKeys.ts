/** They press buttons and close dialogs. */
const ANSWERING = ['Enter', ' ', 'Escape']

let pressedOn: EventTarget | null = null

const guard = (event: KeyboardEvent) => {
  if (!ANSWERING.includes(event.key)) return
  if (event.type === 'keydown' && !event.repeat) pressedOn = event.target
  if (event.target === pressedOn) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

const GUARDED = ['keydown', 'keypress'] as const

/**
 * A button is pressed after Enter or Space has gone down, and again while it is held. By then the same press may have
 * opened a question, which has the focus. So these keys count only where they went down.
 */
export const guardHeldKeys = () => {
  for (const type of GUARDED) window.addEventListener(type, guard, { capture: true })
  return () => {
    for (const type of GUARDED) window.removeEventListener(type, guard, { capture: true })
  }
}
