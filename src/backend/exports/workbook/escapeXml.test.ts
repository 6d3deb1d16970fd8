import { expect, test } from 'vitest'
import { escapeXml } from './escapeXml'

test.each([
  ['a\u0001b\uFFFF', 'a_x0001_b_xFFFF_'],
  ['_x0041_ _xyz_', '_x005F_x0041_ _xyz_'],
  ['1 < 2 && "\t\r\n😀"', '1 &lt; 2 &amp;&amp; &quot;\t&#13;\n😀&quot;'],
])('%j is kept as %s', (text, escaped) => {
  expect(escapeXml(text)).toBe(escaped)
})
