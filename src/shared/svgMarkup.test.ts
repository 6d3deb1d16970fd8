/*
 * Checks that texts and attributes come out as well-formed XML.
 */
import { expect, test } from 'vitest'
import { escapeXml, svgElement } from './svgMarkup'

test.each([
  ['R&D <"it\'s">', 'R&amp;D &lt;&quot;it&apos;s&quot;&gt;'],
  ['a\u0001b\uFFFF\u0000', 'a\uFFFDb\uFFFD\uFFFD'],
  ['half \uD83D of 😀', 'half \uFFFD of 😀'],
  ['tab\tand\nline', 'tab\tand\nline'],
])('%j is written as XML allows', (text, written) => {
  expect(escapeXml(text)).toBe(written)
})

// The sum is 0.30000000000000004 before it is rounded to two decimals. An empty object gives no
// attributes, and an element without children closes itself.
test('attributes are escaped and rounded, and what is left out leaves no trace', () => {
  expect(svgElement('g', { x: 0.1 + 0.2, y: undefined, fill: '"><a' }, [false, svgElement('path', {})])).toBe(
    '<g x="0.3" fill="&quot;&gt;&lt;a"><path/></g>',
  )
})
