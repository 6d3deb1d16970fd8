/*
 * Gives each row of the suggestion list an icon for its kind. A kind's icon is drawn with React
 * the first time it is needed, kept in a map, and handed out as a copy from then on.
 */
import type { Completion } from '@codemirror/autocomplete'
import {
  AtSign,
  Columns3,
  Database,
  Eye,
  type LucideIcon,
  Parentheses,
  SquareFunction,
  Table2,
  Type,
} from 'lucide-react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import type { SuggestionKind } from './completeSql'

const icons: Record<SuggestionKind, LucideIcon> = {
  Field: Columns3,
  Class: Table2,
  Interface: Eye,
  Struct: Parentheses,
  Variable: AtSign,
  Module: Database,
  Function: SquareFunction,
  Keyword: Type,
}

/**
 * Own keys only, so that an inherited name such as `toString` doesn't pass for a kind.
 */
const isKind = (type: string): type is SuggestionKind => Object.hasOwn(icons, type)

const drawIcon = (kind: SuggestionKind): HTMLElement => {
  const Icon = icons[kind]
  const element = document.createElement('span')
  element.className = `cm-suggestionIcon cm-suggestionIcon-${kind}`
  element.ariaHidden = 'true'
  // React would otherwise draw later, and the copy would be taken of an empty span.
  flushSync(() => createRoot(element).render(<Icon size={14} />))
  return element
}

/** Each is drawn once; the list, which the code editor builds itself, takes copies. */
const drawn = new Map<string, HTMLElement>()

export const renderSuggestionIcon = ({ type = '' }: Completion): Node | null => {
  if (!isKind(type)) return null
  const icon = drawn.get(type) ?? drawIcon(type)
  drawn.set(type, icon)
  return icon.cloneNode(true)
}
