/*
 * Checks which folder a dialog falls back to, and how a proposal is split into folder and name.
 */
import { expect, test } from 'vitest'
import type { Place } from '@/bridge/shell'
import { splitProposal, usualFolder } from './startFolder'

const home: Place = { name: 'Home', path: '/home/ada', kind: 'home' }
const documents: Place = { name: 'Documents', path: '/home/ada/Documents', kind: 'documents' }
const drive: Place = { name: 'D:', path: 'D:\\', kind: 'drive' }

// The drive comes first in the list, yet it wins only when neither documents nor home is present.
test.each([
  [[drive, home, documents], '/home/ada/Documents'],
  [[drive, home], '/home/ada'],
  [[drive], 'D:\\'],
  [[], '/'],
])('without anything better, dialogs begin among the documents, else at home', (places, folder) => {
  expect(usualFolder(places)).toBe(folder)
})

// Only an absolute proposal is split; in 'Revenue 2025/26.csv' the slash becomes a dash, so no
// folder is read from it.
test.each([
  ['orders.csv', null, 'orders.csv'],
  ['Revenue 2025/26.csv', null, 'Revenue 2025-26.csv'],
  ['/data/orders.csv', '/data', 'orders.csv'],
  ['C:\\data\\orders.csv', 'C:\\data', 'orders.csv'],
  [undefined, null, ''],
])('the proposal %s is a folder and a name', (proposed, folder, name) => {
  expect(splitProposal(proposed)).toEqual({ folder, name })
})
