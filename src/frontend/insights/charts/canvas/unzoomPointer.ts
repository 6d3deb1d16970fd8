import { pageZoom } from '@/frontend/ui/pageZoom'

const POINTER_EVENTS = [
  'mousemove',
  'mousedown',
  'mouseup',
  'mouseout',
  'click',
  'dblclick',
  'wheel',
  'contextmenu',
] as const

const unzoom = (event: MouseEvent) => {
  const zoom = pageZoom()
  if (zoom === 1) return
  const { offsetX, offsetY } = event
  Object.defineProperties(event, { offsetX: { value: offsetX / zoom }, offsetY: { value: offsetY / zoom } })
}

/** The chart library takes the pointer's place for one in the page's own pixels, which the View menu zooms. */
export const unzoomPointer = (element: HTMLElement): void => {
  for (const type of POINTER_EVENTS) element.addEventListener(type, unzoom, { capture: true, passive: true })
}
