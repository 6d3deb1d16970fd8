import { expect, test, vi } from 'vitest'
import { localForms } from '@/shared/localForms'
import type { SqlParameterBinding } from '@/shared/sql/parameters/sqlParameter'
import { fillInParameters } from './typedParameters'

vi.mock(import('@/shared/localForms'), { spy: true })
const forms = {
  american: localForms('en-US'),
  british: localForms('en-GB'),
  german: localForms('de'),
  japanese: localForms('ja'),
}

test.each<[keyof typeof forms, SqlParameterBinding['type'], string, string]>([
  ['american', 'number', '1,000', '1000'],
  ['american', 'number', '1,5', "'1,5'"],
  ['american', 'text', '4/1/2024', "'2024-04-01'"],
  ['american', 'text', '4/1/2024 2:30 PM', "'2024-04-01 14:30'"],
  ['american', 'text', '4711-1-2', "'4711-1-2'"],
  ['american', 'text', '13-Mar-24', "'13-Mar-24'"],
  ['american', 'raw', '4/1/2024', '4/1/2024'],
  ['british', 'text', '01/04/2024', "'2024-04-01'"],
  ['british', 'number', '1,000', '1000'],
  ['german', 'text', '1.4.2024 12:00', "'2024-04-01 12:00'"],
  ['german', 'text', ' 2.500 ', "' 2.500 '"],
  ['german', 'number', '2.500', '2500'],
  ['german', 'number', '-2,5', '-2.5'],
  ['japanese', 'text', '2024/4/1', "'2024-04-01'"],
])('in a window that is %s, the %s %j is sent as %s', (language, type, value, sent) => {
  vi.mocked(localForms).mockReturnValue(forms[language])
  expect(fillInParameters('@x', { '@x': { type, value } }, 'postgres')).toBe(sent)
})
