import { search } from '@codemirror/search'
import type { EditorView, Panel } from '@codemirror/view'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { FindBar } from './FindBar'

const createPanel = (view: EditorView): Panel => {
  const dom = document.createElement('div')
  const root = createRoot(dom)
  return {
    dom,
    top: true,
    mount: () => {
      // At once, for the field takes the focus and the word to find.
      flushSync(() => root.render(<FindBar view={view} />))
      dom.querySelector('input')?.focus()
      dom.querySelector('input')?.select()
    },
    update: () => root.render(<FindBar view={view} />),
    // The editor may end while React is drawing, when no root can be unmounted.
    destroy: () => queueMicrotask(() => root.unmount()),
  }
}

export const findPanel = search({ top: true, literal: true, createPanel })
