import { search } from '@codemirror/search'
import type { EditorView, Panel } from '@codemirror/view'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { FindBar } from './FindBar'

const createPanel = (view: EditorView): Panel => {
  const dom = document.createElement('div')
  const root = createRoot(dom)
  const draw = () => root.render(<FindBar view={view} />)
  return {
    dom,
    top: true,
    mount: () => {
      // Without the focus, nobody asked to find: the bar comes back with its editor, while React is drawing.
      if (!view.hasFocus) return draw()
      // Drawn at once, because the field takes the focus next.
      flushSync(draw)
      dom.querySelector('input')?.focus()
      dom.querySelector('input')?.select()
    },
    update: draw,
    // The editor may end while React is drawing, when no root can be unmounted.
    destroy: () => queueMicrotask(() => root.unmount()),
  }
}

export const findPanel = search({ top: true, literal: true, createPanel })
