import { readPreference, writePreference } from '@/frontend/shell/preferences'

const LEVELS = [0.5, 0.67, 0.75, 0.8, 0.9, 1, 1.1, 1.25, 1.5, 1.75, 2]

let zoom = 1

const setZoom = (level: number) => {
  zoom = level
  document.documentElement.style.zoom = String(level)
  writePreference('zoom', level)
}

export const resetZoom = () => setZoom(1)
export const zoomIn = () => setZoom(LEVELS.find((level) => level > zoom) ?? zoom)
export const zoomOut = () => setZoom(LEVELS.findLast((level) => level < zoom) ?? zoom)

export const restoreZoom = () => {
  const stored = readPreference('zoom')
  if (LEVELS.some((level) => level === stored && level !== 1)) setZoom(Number(stored))
}

const zoomByWheel = (event: WheelEvent) => {
  if (!event.ctrlKey || event.defaultPrevented) return
  event.preventDefault()
  if (event.deltaY < 0) zoomIn()
  else zoomOut()
}

/**
 * In place of the browser's own zoom, which the menu can't undo. It listens only while Ctrl is held: a wheel that
 * is listened to scrolls less smoothly.
 */
export const listenForWheelZoom = () => {
  window.addEventListener('keydown', ({ key }) => {
    if (key === 'Control') window.addEventListener('wheel', zoomByWheel, { passive: false })
  })
  window.addEventListener('keyup', ({ key }) => {
    if (key === 'Control') window.removeEventListener('wheel', zoomByWheel)
  })
}
