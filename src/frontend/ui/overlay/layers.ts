import { create } from 'zustand'

export interface Layer {
  /**
   * `modal` shuts off the window behind it, `floating` closes on a press elsewhere, `panel` shares the window:
   * presses elsewhere leave it open, and only an Escape from inside reaches it.
   */
  kind: 'modal' | 'floating' | 'panel'
  /** The control that it hangs on. */
  anchor?: Element | undefined
  /** True for everything on the layer and for the control that opened it. */
  holds: (target: EventTarget) => boolean
  /** Asks the layer to close; false when it stays, because it is busy or holds unsaved work. */
  dismiss: (cause: 'escape' | 'outside') => boolean
}

/** All open layers of the window, the top one last. */
export const useLayers = create<readonly Layer[]>(() => [])

export const openLayer = (layer: Layer) => {
  useLayers.setState((layers) => [...layers, layer], true)
  return () => useLayers.setState((layers) => layers.filter((other) => other !== layer), true)
}

/** Shortcuts of the whole window ask this before they act on what lies behind. */
export const isModalOpen = () => useLayers.getState().some((layer) => layer.kind === 'modal')

/** The top layer alone answers Escape. False when the key belongs to the page. */
export const escapeTopLayer = (focused: EventTarget) => {
  const top = useLayers.getState().findLast((layer) => layer.kind !== 'panel' || layer.holds(focused))
  top?.dismiss('escape')
  return top !== undefined
}

/** Closes what lies above the pressed place, down to the first layer that stays. */
export const pressOn = (pressed: EventTarget) => {
  for (const layer of useLayers.getState().toReversed()) {
    if (layer.kind === 'modal' || layer.holds(pressed)) return
    if (layer.kind === 'floating' && !layer.dismiss('outside')) return
  }
}

/**
 * Menus and popovers refer to what was there when they opened. Call this when that is taken away. Those of the title
 * bar stay: they refer to the program.
 */
export const closeFloatingLayers = () => {
  for (const { kind, anchor, dismiss } of useLayers.getState().toReversed())
    if (kind === 'floating' && !anchor?.closest('[data-title-bar]')) dismiss('outside')
}
