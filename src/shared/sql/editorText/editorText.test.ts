/*
 * Checks which text runs for a given selection, and which parameter names are taken for numbers.
 */
import { expect, it } from 'vitest'
import { resolveSqlToExecute } from './resolveSqlToExecute'
import { suggestParameterTypeByName } from './suggestParameterTypeByName'

it.each([
  [' a; b ', ' b ', { sql: 'b', isSelection: true }],
  [' a; b ', ' \n', { sql: 'a; b', isSelection: false }],
  [' a; b ', undefined, { sql: 'a; b', isSelection: false }],
  [' a; b ', 'a; b', { sql: 'a; b', isSelection: false }],
])('of %j with %j selected runs %j', (whole, selected, expected) => {
  expect(resolveSqlToExecute(whole, selected)).toEqual(expected)
})

// Both lists are filtered together, so a wrong guess on either side breaks the comparison.
// "Percentage_" is a text because its underscore hides the ending "age".
it('guesses the type of a parameter by its name, text first', () => {
  const numbers = ['CustomerId', 'OrderCount', 'TaxRate', 'BirthYear', 'Idx', 'pct', 'max_qty']
  const texts = ['UserId', 'OrgId', 'StatusId', 'StartDate', 'threshold', 'Percentage_', 'constructor']
  expect([...numbers, ...texts].filter((name) => suggestParameterTypeByName(name) === 'number')).toEqual(
    numbers,
  )
})
