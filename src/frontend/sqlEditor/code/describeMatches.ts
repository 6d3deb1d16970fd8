import type { SearchQuery } from '@codemirror/search'
import type { EditorState } from '@codemirror/state'

/** So many are counted: nobody goes through more one by one. */
const MOST = 999

/** "3 of 17", while the selection is a match; else "17 matches". */
export const describeMatches = (query: SearchQuery, state: EditorState): string => {
  if (!query.valid) return ''
  const { from, to } = state.selection.main
  let count = 0
  let place = 0
  for (const match of { [Symbol.iterator]: () => query.getCursor(state) }) {
    count += 1
    if (match.from === from && match.to === to) place = count
    if (count > MOST) break
  }
  const total = count > MOST ? `${MOST}+` : String(count)
  if (count === 0) return 'No matches'
  return place > 0 ? `${place} of ${total}` : `${total} ${count === 1 ? 'match' : 'matches'}`
}
