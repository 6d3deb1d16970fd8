import { expect, test, vi } from 'vitest'
import { localForms } from '@/shared/localForms'
import { readTypedCriteria } from './typedCriteria'

vi.mock(import('@/shared/localForms'), { spy: true })
const forms = { american: localForms('en-US'), british: localForms('en-GB'), german: localForms('de') }

test.each<[keyof typeof forms, string, string, boolean?]>([
  ['german', '> 2.000', '> 2000'],
  ['german', '1,98 or 3,96', '1.98 or 3.96'],
  ['german', 'BETWEEN 1.000 AND 2.000,5', 'BETWEEN 1000 AND 2000.5'],
  ['german', '> 2,125', '> 2.1250'],
  ['german', '> 2.1250 or 9', '> 2.1250 or 9'],
  ['german', 'in (1,2)', 'in (1,2)'],
  ['german', "= '> 1.000' or >=1.000", "= '> 1.000' or >=1000"],
  ['german', '>= 3.4.2024 14:30', '>= 2024-04-03 14:30'],
  ['british', '>= 04/03/2024 and < 1/4/2024', '>= 2024-03-04 and < 2024-04-01'],
  ['british', '>= 04/03/24', '>= NULL', true],
  ['american', '>= 04/03/2024', '>= 2024-04-03'],
  ['american', '> 10 / 2', '> 10 / 2'],
  ['american', '> price * 1.5', '> price * 1.5'],
])('in a window that is %s, %s is %s', (language, typed, criteria, isRefused = false) => {
  vi.mocked(localForms).mockReturnValue(forms[language])
  const read = readTypedCriteria(typed)
  expect([read.criteria, read.problem !== undefined]).toEqual([criteria, isRefused])
})
