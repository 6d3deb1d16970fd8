/*
 * Checks which addresses are returned, in normalised form, and which are refused with what
 * message.
 */
import { expect, test } from 'vitest'
import { validateExternalUrl } from './externalUrl'

test.each([
  ['  https://Example.org/a  ', 'https://example.org/a'],
  ['HTTP://example.org', 'http://example.org/'],
  ['mailto:a@example.org?subject=Hi', 'mailto:a@example.org?subject=Hi'],
])('%j opens as %s', (raw, opened) => {
  expect(validateExternalUrl(raw)).toBe(opened)
})

// The newline stands inside the text because trimming removes those at the ends. `FILE:` is
// reported as `file:` since parsing puts the scheme in lower case.
test.each([
  [undefined, 'URL is required.'],
  ['  ', 'URL is required.'],
  ['https://a.org/\nx', 'URL contains invalid newline characters.'],
  ['example.org', 'URL is invalid.'],
  ['mailto:', 'Invalid mailto URL.'],
  ['mailto:?subject=x', 'Invalid mailto URL.'],
  ['FILE:///etc/passwd', 'Unsupported URL protocol: file:'],
  ['javascript:alert(1)', 'Unsupported URL protocol: javascript:'],
])('%j is refused', (raw, message) => {
  expect(() => validateExternalUrl(raw)).toThrow(message)
})
