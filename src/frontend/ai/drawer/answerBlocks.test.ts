/*
 * Pins down how answers are cut into blocks, and text into spans. The cases lean towards what SQL
 * answers contain: stars and underscores that are no markup, pipes inside cells, and list signs
 * inside code.
 */
import { expect, test } from 'vitest'
import { readBlocks, readSpans } from './answerBlocks'

/**
 * The indents matter: two spaces make "deeper" a nested item, and the line below it has no marker,
 * so it continues that item.
 */
const ANSWER = `## Two ways

The first **counts \`id\`**:
- one
  - deeper
    goes on
- COUNT(*)

1. then
2) next

\`\`\`sql
- no item
# no heading
\`\`\`
**Done**`

// Only the fields named here are compared, so line numbers may be left out. The arrays must still
// match in length.
test('headings, lists and code are told apart', () => {
  expect(readBlocks(ANSWER)).toMatchObject([
    { kind: 'heading', text: 'Two ways' },
    { kind: 'paragraph', text: 'The first **counts `id`**:' },
    {
      items: [
        { marker: '•', depth: 0, text: 'one' },
        { depth: 1, text: 'deeper\ngoes on' },
        { text: 'COUNT(*)' },
      ],
    },
    {
      isOrdered: true,
      items: [{ marker: '1.', text: 'then' }, { marker: '2)' }],
    },
    { kind: 'code', text: '- no item\n# no heading' },
    { kind: 'paragraph', text: '**Done**' },
  ])
})

// A row with too few cells is kept as it is, not filled up. The last two lines stay a paragraph,
// because a rule needs at least one pipe.
test('a table begins at the line above its rule, and ends where the pipes do', () => {
  const answer =
    'By region:\n| Area | Sales |\n|:---|---:|\n| **East** | 1,200 |\n| a\\|b |\nDone.\n\nx | y\n---\n'
  expect(readBlocks(answer)).toMatchObject([
    { kind: 'paragraph', text: 'By region:' },
    {
      kind: 'table',
      headers: ['Area', 'Sales'],
      isRight: [false, true],
      rows: [{ cells: ['**East**', '1,200'] }, { cells: ['a|b'] }],
    },
    { kind: 'paragraph', text: 'Done.' },
    { kind: 'paragraph', text: 'x | y\n---' },
  ])
})

// Expected spans are written as kind and text, joined by pipes. A double space means that the
// span's text itself begins with one.
test.each([
  ['*all* rows, _each_ "*one*"', 'italic all|text  rows, |italic each|text  "|italic one|text "'],
  ['a * b * c, order_date_id, *.csv', 'text a * b * c, order_date_id, *.csv'],
  ['SELECT COUNT(*), SUM(*) or SELECT *, a', 'text SELECT COUNT(*), SUM(*) or SELECT *, a'],
  ['a **b** `c`', 'text a |bold b|text  |code c'],
  ['`**x**` and **`y`**', 'code **x**|text  and |bold `y`'],
  ['COUNT(*) ** 2 ** <b>x</b>', 'text COUNT(*) ** 2 ** <b>x</b>'],
])('%s', (text, expected) => {
  expect(
    readSpans(text)
      .map(({ kind, text }) => `${kind} ${text}`)
      .join('|'),
  ).toBe(expected)
})
