/*
 * Checks that groupFields keeps its group order, leaves out empty groups and searches names and
 * geographic roles alike.
 */
import { expect, test } from 'vitest'
import { fieldOf } from '@/shared/insights/testing/testFields'
import { groupFields } from './fieldGroups'

const fields = [
  fieldOf('Region', 'dimension'),
  fieldOf('Total', 'measure'),
  fieldOf('Ort', 'geo', { geoRole: 'city' }),
]

// " CITY " finds Ort by its role, after trimming and lowercasing.
test.each([
  ['', 'Geographic: Ort; Measures: Total; Dimensions: Region'],
  [' CITY ', 'Geographic: Ort'],
  ['on', 'Dimensions: Region'],
  ['none', ''],
])('a search for "%s" lists %s', (search, listed) => {
  const groups = groupFields(fields, search).map(
    ({ label, fields }) => `${label}: ${fields.map(({ name }) => name)}`,
  )
  expect(groups.join('; ')).toBe(listed)
})
