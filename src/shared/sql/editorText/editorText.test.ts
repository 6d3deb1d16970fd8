import { expect, it } from 'vitest'
import { isValidNumericParameterInput } from './isValidNumericParameterInput'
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

it('takes numbers as SQL writes them', () => {
  const valid = ['42', '-3.5', '+.5', '7.', '1e6', '2.5E-3', ' 5 ']
  const invalid = ['', ' ', '1,000', '0x1F', '1e', '--1', '.', '1.2.3', 'Infinity', 'NaN', '1 2', '٣']
  expect([...valid, ...invalid].filter(isValidNumericParameterInput)).toEqual(valid)
})

it('guesses the type of a parameter by its name, text first', () => {
  const numbers = ['CustomerId', 'OrderCount', 'TaxRate', 'BirthYear', 'Idx', 'pct', 'max_qty']
  const texts = ['UserId', 'OrgId', 'StatusId', 'StartDate', 'threshold', 'Percentage_', 'constructor']
  expect([...numbers, ...texts].filter((name) => suggestParameterTypeByName(name) === 'number')).toEqual(
    numbers,
  )
})
