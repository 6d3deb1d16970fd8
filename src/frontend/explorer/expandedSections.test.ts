/*
 * Checks loading and saving of the expanded sections against a stubbed local storage, with stored
 * text that is partly or wholly invalid.
 */
import { expect, test } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { DEFAULT_EXPANDED_SECTIONS, loadExpandedSections, saveExpandedSections } from './expandedSections'

const EXPLORER_SECTIONS_KEY = 'vorlund.explorerSections.v1'

test('a stored section counts when it is valid, the next write drops the others', () => {
  // Three cases in one: a valid boolean, a known section with a wrong type, which keeps its
  // default, and an unknown key.
  const storage = stubLocalStorage({ [EXPLORER_SECTIONS_KEY]: '{"tables":false,"views":"no","gone":true}' })
  const map = loadExpandedSections()
  expect(map).toEqual({ ...DEFAULT_EXPANDED_SECTIONS, tables: false })
  saveExpandedSections(map)
  expect(storage.get(EXPLORER_SECTIONS_KEY)).not.toContain('gone')
})

// Valid JSON of the wrong shape, text that doesn't parse, and no text.
test.each(['[true]', 'null', 'not JSON', ''])('%s stands for the defaults', (stored) => {
  stubLocalStorage({ [EXPLORER_SECTIONS_KEY]: stored })
  expect(loadExpandedSections()).toEqual(DEFAULT_EXPANDED_SECTIONS)
})
