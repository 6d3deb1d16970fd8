import { expect, test } from 'vitest'
import { readText } from './columnFormat'
import { judgeColumns } from './judgeColumns'

/** The columns' values, parted by "|". */
const readTable = (columns: string[], separator?: string) => {
  const texts = columns.map((column) => column.split('|'))
  const formats = judgeColumns(texts, separator)
  return texts.map((column, place) =>
    column.map((text) => readText(text, formats[place] ?? { type: 'text' })),
  )
}

// biome-ignore format: a table
test.each<[string, unknown[]]>([
  ['950|-7|0', [950, -7, 0]],
  ['12.5|.25|1.5e-7|-4', [12.5, 0.25, 1.5e-7, -4]],
  ['5.00|12.00', [5, 12]],
  ['27.10|6.73', [27.1, 6.73]],
  ['1,234.50|950', [1234.5, 950]],
  ['1.234,50|950', [1234.5, 950]],
  ['1.000.000|850', [1_000_000, 850]],
  ['1 861 975|850|64\u00a0300', [1_861_975, 850, 64_300]],
  ["46'358.34|-96.56", [46_358.34, -96.56]],
  ['46’358.34|5.00', [46_358.34, 5]],
  ['32,725.90|89,72,903.56', [32_725.9, 8_972_903.56]],
  ['$1,917.57|$ (543.14)|$-', [1917.57, -543.14, null]],
  ['12,5 €|1.234,00 €|-3,50 €', [12.5, 1234, -3.5]],
  ['€ 38,43|€ -4.701,02', [38.43, -4701.02]],
  ['R$ 5,50|R$ 1.250,00', [5.5, 1250]],
  ['kr. 5,50|kr. 1.250,00', [5.5, 1250]],
  ['R 250.00|R 1 250.50', [250, 1250.5]],
  ['850 €|1.250 €', [850, 1250]],
  ['5 %|12,5%', [5, 12.5]],
  ['−77,54|+551,83|12,10-', [-77.54, 551.83, -12.1]],
  ['1.250,- €|49,- €', [1250, 49]],
  ['20240305|20241231', ['2024-03-05', '2024-12-31']],
  ['05-Mar-24|13-Mar-24', ['2024-03-05', '2024-03-13']],
  ['Mar 5, 2024|Mar 13, 2024', ['2024-03-05', '2024-03-13']],
  ['41|N/A|–|NaN', [41, null, null, null]],
  ['true|FALSE', [true, false]],
  ['2024-03-05|2024-03-05 10:30', ['2024-03-05', '2024-03-05 10:30']],
  ['05.03.2024|-', ['2024-03-05', null]],
  ['13.03.2024|01.01.0001', ['2024-03-13', '0001-01-01']],
  ['5/3/2024|13/3/2024', ['2024-03-05', '2024-03-13']],
  ['3/5/2024 2:30 PM|3/13/2024 12:05 AM', ['2024-03-05T14:30:00.000Z', '2024-03-13T00:05:00.000Z']],
  ['05/01/24|13/01/24', ['2024-01-05', '2024-01-13']],
  ['12/31/22|12/31/23', ['2022-12-31', '2023-12-31']],
  ['13. 3. 2024|5. 3. 2024', ['2024-03-13', '2024-03-05']],
  ['2024.03.13.|2024.03.05.', ['2024-03-13', '2024-03-05']],
])('%s is read', (column, values) => {
  expect(readTable([column])).toEqual([values])
})

const list = (count: number, write: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => write(index))

test('of days that are all firsts, over two years or all twelve months, the other number is the month', () => {
  const year = list(12, (month) => `2024-${String(month + 1).padStart(2, '0')}-01`)
  const quarters = ['2022-07-01', '2022-10-01', '2023-01-01', '2023-04-01']
  const read = (texts: string[]) => readTable([texts.join('|')])[0]
  expect(read(list(12, (month) => `${month + 1}/1/2024`))).toEqual(year)
  expect(read(list(12, (month) => `01/${month + 1}/24`))).toEqual(year)
  expect(read(['7/1/22', '10/1/22', '1/1/23', '4/1/23'])).toEqual(quarters)
  // Some days of January, or of any year.
  for (const texts of [
    list(11, (day) => `1/${day + 1}/2024`),
    ['5/1/2023', '9/1/2024'],
    ['1/1/2024', '2/2/2024'],
  ])
    expect(read(texts)).toEqual(texts)
  const months = list(12, (month) => `${month + 1}/1/2024`).join('|')
  expect(readTable([months, '3/4/2024'])[1]).toEqual(['2024-03-04'])
  expect(readTable([months, '13/4/2024'])).toEqual([
    list(12, (day) => `2024-01-${String(day + 1).padStart(2, '0')}`),
    ['2024-04-13'],
  ])
})

test.each([
  ['two readings', '1.250|850'],
  ['two readings', '1,250|850'],
  ['two readings', '05/03/2024|06/03/2024'],
  ['two readings', '05.03.24|06.03.24'],
  ['a zero in front', '02134|10001'],
  ['two currencies', '$5.00|€5.00'],
  ['phones', '1|+4712345678'],
  ['phones', '741 974 291|696 782 466'],
  ['articles', '123.923.111|819.907.238'],
  ['addresses', '10.100.100.100|192.168.100.101'],
  ['versions', '3.9|3.10|3.11'],
  ['months', '10.2024|11.2024'],
  ['times', '7.30|16.45'],
  ['codes', '3E08|1E12'],
  ['lists', '101,102|215|101,102,103'],
  ['lists', '7,12,103|9,104'],
  ['lists', '16,9|4,3'],
  ['no day of the calendar', '2024-02-30|2024-01-15'],
  ['no day of the calendar', '30.02.2024|15.01.2024'],
  ['a short year in front or behind', '24/01/13|24/01/14'],
  ['a short year in front or behind', '31.12.22|31.12.23'],
  ['a short year in front or behind', '06/05/14|06/04/13'],
  ['a birth in one of two centuries', '13.01.45|14.01.99'],
])('%s stay texts: %s', (_what, column) => {
  expect(readTable([column])).toEqual([column.split('|')])
})

// biome-ignore format: a table
test.each<[string, string[], unknown[]]>([
  ['a decimal comma', ['7,05', '1.234', '1,234', '7.20'], [7.05, '1.234', 1.234, '7.20']],
  ['a decimal comma', ['7,05', '1 250 300', '1,234', '$1 250 300'], [7.05, 1_250_300, 1.234, 1_250_300]],
  ['a decimal point', ['1,234.50', '1.234', '1,234', '7.20', '16,9'], [1234.5, 1.234, 1234, 7.2, '16,9']],
  ['both', ['7,05', '1,234.50', '1.234'], [7.05, 1234.5, '1.234']],
  ['the day first', ['13/01/2024', '05/03/2024'], ['2024-01-13', '2024-03-05']],
  ['the month first', ['01/13/2024', '05/03/2024', '05/03/24'], ['2024-01-13', '2024-05-03', '2024-05-03']],
])('one column shows %s for the others', (_what, columns, values) => {
  expect(readTable(columns)).toEqual(values.map((value) => [value]))
})

test('beside decimal commas, a point before three digits stands between thousands if other values have none', () => {
  expect(readTable(['7,05|8,00', '1.234|850', '49.328|12.606'])).toEqual([
    [7.05, 8],
    [1234, 850],
    ['49.328', '12.606'],
  ])
})

test('between semicolons, a final zero beside whole numbers shows that the point stands between thousands', () => {
  const read = (column: string, separator: string) => readTable([column], separator)[0]
  expect(read('1.200|800|2.451', ';')).toEqual([1200, 800, 2451])
  // These may have three decimals, or be written as short as they can.
  expect(read('1.200|2.450', ';')).toEqual(['1.200', '2.450'])
  expect(read('1.234|800', ';')).toEqual(['1.234', '800'])
  expect(read('1.200|800', ',')).toEqual(['1.200', '800'])
})

test('long texts are dismissed in a moment', () => {
  const long = ['1'.repeat(200_000), '-'.repeat(200_000), ' '.repeat(200_000), '1 234 '.repeat(40_000)]
  for (const text of long) expect(judgeColumns([[`1${text}x`]])).toEqual([{ type: 'text' }])
})

test('a comma in a table without commas between its columns is a decimal one', () => {
  expect(readTable(['27,14|6,73', '7.20|8.10'], ';')).toEqual([
    [27.14, 6.73],
    ['7.20', '8.10'],
  ])
})
