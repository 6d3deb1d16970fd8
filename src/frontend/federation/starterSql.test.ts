import { expect, test } from 'vitest'
import { writeStarterSql } from './starterSql'

const tableOf = (alias: string, ...names: string[]) => ({ alias, columns: names.map((name) => ({ name })) })

test.each([
  [[tableOf('t', 'x')], 'FROM "t";\n'],
  [
    [tableOf('t', 'x', 'Region'), tableOf('u', 'region'), tableOf('v', 'x')],
    '"u" AS b\n  ON a."Region" = b."Region";\n',
  ],
  [[tableOf('t', 'x"y'), tableOf('u', 'z')], 'matching key columns\n  ON a."x""y" = b."z";\n'],
])('the starter joins on the first name that two sources share (%#)', (sources, expected) => {
  expect(writeStarterSql(sources)).toContain(expected)
})
