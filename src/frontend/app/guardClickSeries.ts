import { GROUND_ID } from '@/frontend/ui/freeFocus'

const CONTROLS = `a, button, input, select, textarea, label, summary, [contenteditable], [tabindex]:not(#${GROUND_ID}), [role=row], [role=option]`

/** The clicked control, or the field of a clicked label. Null outside all controls. */
const controlAt = (target: EventTarget | null): Element | null => {
  const control = target instanceof Element ? target.closest(CONTROLS) : null
  return (control instanceof HTMLLabelElement && control.control) || control
}

const hasOpened = (control: Element | null) =>
  control instanceof HTMLButtonElement && control.ariaHasPopup !== null && control.ariaExpanded === 'true'

/** A button that adds something and stays has `data-once`, so that a double-click adds only one. */
const isDone = (control: Element | null) => control?.hasAttribute('data-once') || hasOpened(control)

/** What the first click of a series hit: the control, and the very element. */
interface Start {
  control: Element | null
  ground: EventTarget | null
}

const startOf = ({ target }: Event): Start => ({ control: controlAt(target), ground: target })

/** Outside controls, the clicked element must still be there: a card may be gone after it opened its item. */
const isWhereItBegan = (control: Element | null, { control: first, ground }: Start) =>
  control === first && (control !== null || (ground instanceof Element && ground.isConnected))

/**
 * Crosses in a row slide under a resting pointer, one after the other, and quick clicks mean each of them. Such a
 * control names its row's purpose in `data-series`.
 */
const isNextInSeries = (control: Element | null, { control: first }: Start) => {
  const series = control?.getAttribute('data-series')
  return !!series && series === first?.getAttribute('data-series')
}

let firstClick: Start = { control: null, ground: null }

const guard = (event: MouseEvent) => {
  if (event.detail === 1) firstClick = startOf(event)
  if (event.detail < 2) return
  const control = controlAt(event.target)
  if ((isWhereItBegan(control, firstClick) && !isDone(control)) || isNextInSeries(control, firstClick)) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

const SERIES_MS = 500
const SERIES_REACH = 5

let firstPress: Start = firstClick
let press = { timeStamp: Number.NEGATIVE_INFINITY, clientX: 0, clientY: 0 }

/**
 * The press comes before its click and, unlike the click, doesn't tell its number in a series. The two can hit different
 * elements: a grid that captures the pointer gets the click of its cell.
 */
const guardPress = (event: PointerEvent) => {
  const goesOn =
    event.timeStamp - press.timeStamp < SERIES_MS &&
    Math.hypot(event.clientX - press.clientX, event.clientY - press.clientY) < SERIES_REACH
  press = event
  if (!goesOn) firstPress = startOf(event)
  const control = controlAt(event.target)
  const isMeant = isWhereItBegan(control, firstPress) || isNextInSeries(control, firstPress)
  if (!isMeant) event.stopImmediatePropagation()
}

const GUARDED = ['mousedown', 'click', 'dblclick'] as const

/**
 * What a click opens often lies under the pointer at the next click. So the later clicks of a double-click
 * count only on what the first one hit. They neither close a menu that it opened nor make a thing twice.
 */
export const guardClickSeries = () => {
  for (const type of GUARDED) window.addEventListener(type, guard, { capture: true })
  window.addEventListener('pointerdown', guardPress, { capture: true })
  return () => {
    window.removeEventListener('pointerdown', guardPress, { capture: true })
    for (const type of GUARDED) window.removeEventListener(type, guard, { capture: true })
  }
}
