/*
 * Checks the formula evaluator from formula text to result: a table of formulas is evaluated over
 * one small workbook, and every result is reduced to a plain value that can be compared. The sheet
 * mixes names that differ in case, numbers with a gap and a zero, and a column of look-alikes: the
 * text 10 beside a number 10, a date beside the same date as text, an error and an empty text. The
 * pattern matcher and a very long criterion are then tested directly, without a formula around
 * them.
 */
import { expect, test } from 'vitest'
import { makeError, textScalar } from '@/shared/worksheets/cellScalar'
import { formatCellScalar } from '@/shared/worksheets/formatCellScalar'
import { sheetOf, workbookOf } from '@/shared/worksheets/testing/workbooks'
import { buildCriteriaMatcher } from './criteria'
import { evaluateFormulaPreview } from './evaluate'
import { wildcardMatcher } from './wildcard'

// biome-ignore format: a sheet reads best as a table
const workbook = workbookOf(
  sheetOf({
    A1: 'North', B1: 10, C1: 1, D1: "'10",
    A2: 'south', B2: 20, C2: 2, D2: 'TRUE',
    A3: 'NORTH', B3: 30, C3: 2, D3: { value: makeError('#N/A', 'gone') },
    A4: 'East',  B4: 40, C4: 3, D4: "'",
    A5: '~*',                   D5: '2024-01-05',
    A6: 'a*b',   B6: 0,         D6: "'2024-01-05",
  }),
)

/**
 * Turns the scalar of a formula into a string, number or boolean, so that the table can state it
 * in one word. The equals sign is added here, and a case may leave its last parentheses open:
 * SUM(A1:B6,TRUE,"2", counts 100 from the cells, 1 for TRUE, 2 for the text and 0 for the empty
 * argument, 103 in all.
 */
const resultOf = (formula: string) => {
  const result = evaluateFormulaPreview(workbook, 'Sheet1', `=${formula}`)
  // The detail is part of the expected text, since it shows which error won: D3+1/0 must give the
  // one stored in D3, not the division by zero.
  if (result.kind === 'error') return `${result.code} ${result.detail}`
  // A day has no plain value and is compared as it is displayed, so EOMONTH("2024-01-31",1) is
  // expected as the text 2024-02-29.
  return 'value' in result ? result.value : formatCellScalar(result)
}

// Several cases join results with & to test them together, so '2512' stands for four counts: 2, 5,
// 1 and 2. The first cases fix how operators bind: -2^2 is 4 because the sign binds before the
// power, and 2^3^2 is 64 because powers go from left to right. In the sum with 0x1A, TRUE adds 1,
// the hexadecimal text 26 and the first of March 45352, which makes 45379. The cases over
// A1:XFD1048576 cover 2 ** 34 cells, far too many to visit one by one.
test.each<[string, string | number | boolean]>([
  ['-2^2', 4],
  ['2^3^2', 64],
  ['1+2&3', '33'],
  ['-5%*2', -0.1],
  ['(0.1+0.2)&""', '0.3'],
  ['TRUE+" 0x1A "+"3/1/2024"', 45_379],
  ['"a"="A"', true],
  ['AND(Z9=0,Z9="",Z9=FALSE,5<"5","z"<FALSE,D5=45296)', true],
  ['IF(SUM(10.1,20.2)<>30.3,"difference","")&(9007199254740991=9007199254740990)', 'FALSE'],
  ['SUM(10.1,20.2)-30.3', 0],
  ['SUM(0.1,0.2,-0.3)+(0.3-0.2-0.1)', 0],
  ['1e15+1-1e15', 1],
  ['0^0', 1],
  ['1/0', '#DIV/0! Division by zero'],
  ['0^-1', '#DIV/0! Zero raised to negative power'],
  ['(-8)^(1/3)', '#NUM! Arithmetic resulted in non-finite number'],
  ['SUM(1e308,1e308)', '#NUM! Arithmetic resulted in non-finite number'],
  ['1e400', '#NUM! Arithmetic resulted in non-finite number'],
  ['D3+1/0', '#N/A gone'],
  ['A1+1', '#VALUE! Cannot convert "North" to number'],
  ['D4+1', '#VALUE! Cannot convert empty string to number'],
  ['B1:B2', '#VALUE! Range cannot be used where a single value is expected'],
  ['Nowhere!A1', '#REF! Unknown sheet "Nowhere"'],
  ['constructor(1)', '#NAME? Unknown function "constructor"'],
  [`${'1+'.repeat(500)}1`, 501],
  [`${'SUMIF(B1:B2,'.repeat(500)}10${')'.repeat(500)}`, 10],

  ['SUM(A1:B6,TRUE,"2",', 103],
  ['SUM(A1)', '#VALUE! Cannot convert "North" to number'],
  ['SUM(D1:D6)', '#N/A gone'],
  ['AVERAGE(B1:B6)', 20],
  ['AVERAGE()', '#DIV/0! AVERAGE has no numeric values'],
  ['COUNT(D1:D6)&COUNT(D1,D2,D3,A1)&COUNTA(D1:D9,)&COUNTBLANK(D1:D9)', '1264'],
  ['MIN(A1:A4)&MIN(B1:B5)&MAX(B1:B6,-1)', '01040'],
  ['MEDIAN(1,3,2,10)', 2.5],
  ['MEDIAN(A1:A2)', '#NUM! MEDIAN requires at least one numeric value'],
  ['ROUND(1.005,2)', 1.01],
  ['ROUND(-2.5,)', -3],
  ['ROUND(123456,-5)', 100_000],
  ['ROUND(5000000000,2)', 5_000_000_000],
  ['ROUND(1700000000000,0)', 1_700_000_000_000],
  ['ROUND(1,12)', 1],
  ['ROUND(1.5,400)', 1.5],
  ['ROUND(1)', '#VALUE! ROUND requires 2 arguments'],
  ['SUMPRODUCT(B1:B6,C1:C6)', 230],
  ['SUMPRODUCT(B1:B3,C1:C2)', '#VALUE! SUMPRODUCT arrays must have identical dimensions'],

  ['IF(TRUE,1,1/0)', 1],
  ['IF(FALSE,1)', false],
  ['IF("yes",1)', '#VALUE! Cannot convert "yes" to boolean'],
  ['IF(1)', '#VALUE! IF requires 2 or 3 arguments'],
  ['IFS(0,1,B1,2)', 2],
  ['IFS(0,1)', '#N/A No condition in IFS evaluated to TRUE'],
  ['OR(D1:D3,1/0)', true],
  ['AND(Z1:Z9)', '#VALUE! AND found no logical values'],
  ['NOT(Z1)', true],
  ['IFERROR(A1:A3,0)', 0],

  ['SUMIF(A1:A6,"north",B1:B6)', 40],
  ['SUMIF(A1:A6,"north",B1:B2)', 10],
  ['SUMIF(B1:B6,">=20")&SUMIF(B1:B6,">20")', '9070'],
  ['SUMIFS(B1:B4,A1:A4,"*th",C1:C4,2)', 50],
  ['SUMIFS(B1:B4,A1:A3,1)', '#VALUE! SUMIFS ranges must have identical dimensions'],
  ['AVERAGEIF(C1:C4,2,B1:B4)', 25],
  ['AVERAGEIF(C1:C4,9)', '#DIV/0! AVERAGEIF matched 0 numeric cells'],
  ['COUNTIF(B1:D1,"10")&COUNTIF(B1:D1,10)&COUNTIF(D1:D6,"1/5/2024")&COUNTIF(D1:D6,"true")', '2121'],
  ['COUNTIF(D1:D7,"")&COUNTIF(D1:D7,"<>")&COUNTIF(D1:D7,#N/A)&COUNTIF(B1:B6,Z1)', '2512'],
  ['COUNTIF(A1:A7,"*")&COUNTIF(A1:A7,"~*")&COUNTIF(A1:A7,"?~*?")&COUNTIF(A1:A4,">f")', '6013'],
  ['COUNTIF(A1:A4,">1,5")&COUNTIF(A1:A4,">=1.500,00")&COUNTIF(A1:A4,"<03.04.2024")', '000'],
  ['COUNTIFS(A1:A4,"<>north",B1:B4,"<40")', 1],
  [
    'COUNTIF(1.15*100,">=115")&COUNTIF(1.15*100,">115")&COUNTIF(1.15*100,"<=115")&COUNTIF(1.15*100,"<115")',
    '1010',
  ],

  ['XLOOKUP("north",A1:A4,B1:B4,,,-1)', 30],
  ['XLOOKUP("s*",A1:A4,B1:B4,"none")&XLOOKUP("s*",A1:A4,B1:B4,,2)', 'none20'],
  ['XLOOKUP(25,B1:B6,A1:A6,,-1)&XLOOKUP(25,B1:B6,A1:A6,,1)', 'southNORTH'],
  ['XLOOKUP(9,C1:C4,B1:B4,,0)', '#N/A Value not found in XLOOKUP'],
  ['XLOOKUP(9,C1:C4,B1:B4,,3)', '#VALUE! Unsupported XLOOKUP match_mode: 3'],
  ['XLOOKUP(1)', '#VALUE! XLOOKUP requires 3 to 6 arguments'],
  ['VLOOKUP(25,B1:C4,2)', 2],
  ['VLOOKUP(25,B1:C4,2,)', '#N/A Value not found in VLOOKUP'],
  ['VLOOKUP("e*",A1:C4,4,FALSE)', '#REF! VLOOKUP col_index_num exceeds table width'],
  ['INDEX(A1:C1,2)&INDEX(A1:C4,2)&INDEX(A1:C4,4,3)', '10south3'],
  ['INDEX(A1:B5,6,1)', '#REF! INDEX out of bounds'],
  ['MATCH(2,C1:C4)&MATCH(0,B1:B6,0)&MATCH(0,B1:B4,-1)', '364'],
  ['XLOOKUP(0,B1:B6,A1:A6)&VLOOKUP(FALSE,B5:C6,2,FALSE)', '#N/A Value not found in VLOOKUP'],
  ['MATCH(1,A1:B2)', '#N/A MATCH lookup_array must be a single row or column'],

  ['CONCAT(1.5,D2,D5,Z1:Z9)', '1.5TRUE2024-01-05'],
  ['TEXTJOIN(", ",TRUE,B4:B9,"x")', '40, 0, x'],
  ['TEXTJOIN("-",FALSE,B5:B8,,"x",)', '-0----x-'],
  ['LEFT(A1)&RIGHT(A1,9)&RIGHT(A1,0)&MID(A1,2,2)&MID(A1,9,1)', 'NNorthor'],
  ['LEFT(A1,-1)', '#VALUE! LEFT num_chars must be >= 0'],
  ['LEN(2/3)', 14],
  ['UPPER(TRIM("  a   ß "))', 'A SS'],
  ['SUBSTITUTE("aaa","aa","$&")&SUBSTITUTE("a-a-a","a","x",2)&SUBSTITUTE("aaa","aa","x",2)', '$&aa-x-aaaa'],

  ['DATE(24,14,0)', '1925-01-31'],
  ['DATE(-1,1,1)', '#NUM! DATE year out of range'],
  ['DATE(1900,-5,1)', '#NUM! DATE resulted in negative serial'],
  ['EOMONTH("2024-01-31",1)', '2024-02-29'],
  ['EOMONTH(1,1e9)', '#NUM! EOMONTH date out of range'],
  ['(D5+30)&" "&(D5-D5)&" "&(1-D5)&" "&MAX(D5,DATE(2024,1,6))', '2024-02-04 0 -45295 2024-01-06'],
  ['MIN(D5,1)&" "&AVERAGE(D5,D5+2)&MEDIAN(D5)&MIN(Z1:Z9)&" "&(D5-99999)', '1 2024-01-062024-01-050 -54703'],
  ['YEAR(D6)&MONTH(D5)&DAY(Z1)', '2024130'],
  ['YEAR(TRUE)', '#VALUE! Cannot convert boolean to date'],

  ['COUNTA(A1:XFD1048576)', 21],
  ['COUNTBLANK(A1:XFD1048576)', 2 ** 34 - 20],
  ['COUNTIF(A1:XFD1048576,"<>north")', 2 ** 34 - 2],
  ['MATCH("",A1:A1048576,0)', 7],
  ['TEXTJOIN("",FALSE,E1:XFD1048576,"x")', 'x'],
  ['TEXTJOIN(",",FALSE,E1:XFD1048576)', '#VALUE! Resulting text is too long'],
])('=%s gives %j', (formula, result) => {
  // toBe tells a number from the text with the same digits, and 0 from -0, so the kind of a result
  // is tested along with its value.
  expect(resultOf(formula)).toBe(result)
})

// A star does not run across a line break, but a pattern may spell the break itself. A tilde makes
// the next character literal, and a dot or parenthesis has no special meaning. The pattern with
// 200 stars must fail quickly, where plain backtracking would try a hopeless number of splits.
test.each([
  ['a*B?', 'Axxbbc', true],
  ['a*b', 'a\nb', false],
  ['*\n*b', 'a\nab', true],
  ['~a~~*', '~a~x', true],
  ['?', 'ß', true],
  ['(.*', '(x', false],
  [`${'*'.repeat(200)}1234`, 'x'.repeat(5000), false],
])('the pattern %j on %j: %s', (pattern, text, fits) => {
  expect(wildcardMatcher(pattern)(text)).toBe(fits)
})

// The question marks make this text a pattern of 120,000 characters, which still has to fit
// itself.
test('a long document with question marks is found by its own text', () => {
  const document = textScalar('What is it? '.repeat(10_000))
  const { matches } = buildCriteriaMatcher(document)
  // The short text must fail, because a pattern has to fit the whole text and not just a part. The
  // matcher is passed on without its criterion, so it must work without a receiver.
  expect([document, textScalar('What is it?')].map(matches)).toEqual([true, false])
})
