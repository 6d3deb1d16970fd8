import {
  type DOMAttributes,
  type RefObject,
  type SyntheticEvent,
  useEffectEvent,
  useLayoutEffect,
} from 'react'
import { escapeTopLayer, type Layer, openLayer, pressOn } from './layers'

const onPointerDown = (event: PointerEvent) => {
  if (event.target) pressOn(event.target)
}

const onKeyDown = (event: KeyboardEvent) => {
  // While a word is being composed, Escape is the input method's.
  if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented || !event.target) return
  // The browser would close a modal dialog without asking its owner.
  if (escapeTopLayer(event.target)) event.preventDefault()
}

/** When several controls open a layer, each names it in `aria-controls`. */
const controls = (target: Node, { id }: Element) =>
  id !== '' && target instanceof Element && target.closest(`[aria-controls="${id}"]`) !== null

const stop = (event: SyntheticEvent) => event.stopPropagation()

/**
 * Layers are rendered where they are used, so their events would bubble into rows, grids and canvases that hold
 * them. Shortcuts of the whole window therefore listen in the capture phase.
 */
export const layerEvents: DOMAttributes<HTMLElement> = {
  onKeyDown: (event) => {
    onKeyDown(event.nativeEvent)
    event.stopPropagation()
  },
  onKeyUp: stop,
  onClick: stop,
  onDoubleClick: stop,
  onContextMenu: stop,
  onPointerDown: stop,
  onMouseDown: stop,
  onCopy: stop,
  onCut: stop,
  onPaste: stop,
  onDragStart: stop,
  onDragOver: stop,
  onDrop: stop,
}

interface LayerOptions {
  kind: Layer['kind']
  anchor?: Element | undefined
  dismiss: Layer['dismiss']
  /** Runs once the layer is on the stack: shows the element and moves the focus. */
  show: (element: HTMLElement) => void
}

/** Puts an element on the stack while it is mounted, and gives the focus back when it goes. */
export const useLayer = (ref: RefObject<HTMLElement | null>, options: LayerOptions) => {
  const dismiss = useEffectEvent(options.dismiss)
  const show = useEffectEvent(options.show)
  const { kind, anchor } = options
  useLayoutEffect(() => {
    const element = ref.current
    if (!element) return
    window.addEventListener('pointerdown', onPointerDown, true)
    window.addEventListener('keydown', onKeyDown)
    const before = document.activeElement
    const leave = openLayer({
      kind,
      anchor,
      holds: (target) =>
        target instanceof Node &&
        (element.contains(target) || anchor?.contains(target) || controls(target, element)),
      dismiss: (cause) => dismiss(cause),
    })
    show(element)
    return () => {
      leave()
      const hadFocus = element.contains(document.activeElement)
      if (element instanceof HTMLDialogElement) element.close()
      if (hadFocus && before instanceof HTMLElement) before.focus({ preventScroll: true })
      // The browser may have left the caret in a message of the dialog: typed text would then go nowhere.
      const isText = before instanceof HTMLInputElement || before instanceof HTMLTextAreaElement
      if (isText && before === document.activeElement && before.selectionStart !== null)
        before.setSelectionRange(before.selectionStart, before.selectionEnd)
    }
  }, [ref, kind, anchor])
}
