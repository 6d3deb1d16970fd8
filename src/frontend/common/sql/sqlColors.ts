import { tags } from '@lezer/highlight'

/** The first entry that matches a piece of SQL gives its look. */
export const SQL_COLORS = [
  { tag: [tags.keyword, tags.bool, tags.null], color: 'var(--code-keyword)', fontWeight: '600' },
  { tag: tags.typeName, color: 'var(--code-function)' },
  { tag: tags.string, color: 'var(--code-string)' },
  { tag: tags.special(tags.string), color: 'var(--text-primary)' },
  { tag: tags.number, color: 'var(--code-number)' },
  { tag: tags.special(tags.name), color: 'var(--code-number)' },
  { tag: tags.comment, color: 'var(--code-comment)', fontStyle: 'italic' },
]
