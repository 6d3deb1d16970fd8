import type { CONDITIONAL_FUNCTIONS } from '@/shared/worksheets/calculation/functions/conditional'
import type { DATE_FUNCTIONS } from '@/shared/worksheets/calculation/functions/date'
import type { LOGIC_FUNCTIONS } from '@/shared/worksheets/calculation/functions/logic'
import type { LOOKUP_FUNCTIONS } from '@/shared/worksheets/calculation/functions/lookup'
import type { MATH_FUNCTIONS } from '@/shared/worksheets/calculation/functions/math'
import type { TEXT_FUNCTIONS } from '@/shared/worksheets/calculation/functions/text'

interface FunctionDescription {
  signature: string
  description: string
  /** The fields that the builder offers, which may be fewer than the signature allows. */
  args: { name: string; description: string; optional?: true }[]
  /** More words under which a search finds it. */
  synonyms?: string[]
  isFavorite?: true
}

export interface CatalogEntry extends FunctionDescription {
  kind: 'function'
  name: string
  category: string
}

type DescriptionsOf<Functions> = Record<keyof Functions, FunctionDescription>

const BY_CATEGORY: {
  'Totals & Math': DescriptionsOf<typeof MATH_FUNCTIONS>
  'Logic & Conditional': DescriptionsOf<typeof LOGIC_FUNCTIONS & typeof CONDITIONAL_FUNCTIONS>
  'Lookup & Reference': DescriptionsOf<typeof LOOKUP_FUNCTIONS>
  'Text & Cleaning': DescriptionsOf<typeof TEXT_FUNCTIONS>
  Dates: DescriptionsOf<typeof DATE_FUNCTIONS>
} = {
  'Totals & Math': {
    SUM: {
      signature: 'SUM(number1, [number2], ...)',
      description: 'Adds all numbers in a range or list of cells.',
      args: [{ name: 'range', description: 'Cells or range to add together' }],
      synonyms: ['total', 'add', 'plus', 'sum'],
      isFavorite: true,
    },
    AVERAGE: {
      signature: 'AVERAGE(number1, [number2], ...)',
      description: 'Returns the arithmetic mean of numeric cells.',
      args: [{ name: 'range', description: 'Cells or range to average' }],
      synonyms: ['mean', 'avg', 'average'],
      isFavorite: true,
    },
    COUNT: {
      signature: 'COUNT(value1, [value2], ...)',
      description: 'Counts how many cells contain numbers or dates.',
      args: [{ name: 'range', description: 'Cells or range to count' }],
      synonyms: ['count', 'how many', 'numbers'],
      isFavorite: true,
    },
    COUNTA: {
      signature: 'COUNTA(value1, [value2], ...)',
      description: 'Counts all non-empty cells (text, numbers, dates, booleans).',
      args: [{ name: 'range', description: 'Cells or range to count' }],
      synonyms: ['non-empty', 'count text', 'filled'],
    },
    COUNTBLANK: {
      signature: 'COUNTBLANK(range)',
      description: 'Counts empty or blank cells in a range.',
      args: [{ name: 'range', description: 'Range to inspect for blanks' }],
      synonyms: ['blank', 'empty', 'missing'],
    },
    MIN: {
      signature: 'MIN(number1, [number2], ...)',
      description: 'Returns the smallest number in a range.',
      args: [{ name: 'range', description: 'Cells or range to scan' }],
      synonyms: ['minimum', 'lowest', 'smallest'],
    },
    MAX: {
      signature: 'MAX(number1, [number2], ...)',
      description: 'Returns the largest number in a range.',
      args: [{ name: 'range', description: 'Cells or range to scan' }],
      synonyms: ['maximum', 'highest', 'largest'],
    },
    MEDIAN: {
      signature: 'MEDIAN(number1, [number2], ...)',
      description: 'Returns the middle number in a set of values.',
      args: [{ name: 'range', description: 'Cells or range of numbers' }],
      synonyms: ['middle', 'median'],
    },
    ROUND: {
      signature: 'ROUND(number, num_digits)',
      description: 'Rounds a number to a specified number of decimal places.',
      args: [
        { name: 'number', description: 'Value or cell to round' },
        { name: 'num_digits', description: 'Number of decimal places (e.g. 2)' },
      ],
      synonyms: ['round', 'decimals'],
    },
    ABS: {
      signature: 'ABS(number)',
      description: 'Returns the absolute (non-negative) value of a number.',
      args: [{ name: 'number', description: 'Numeric value or cell' }],
      synonyms: ['absolute', 'positive'],
    },
    SUMPRODUCT: {
      signature: 'SUMPRODUCT(array1, [array2], ...)',
      description: 'Multiplies corresponding cells in ranges and sums the products.',
      args: [
        { name: 'array1', description: 'First numeric range (e.g. Quantity)' },
        { name: 'array2', description: 'Second numeric range (e.g. Unit Price)', optional: true },
      ],
      synonyms: ['weighted', 'multiply and sum', 'dot product'],
    },
  },
  'Logic & Conditional': {
    IF: {
      signature: 'IF(logical_test, value_if_true, [value_if_false])',
      description: 'Returns one value if a condition is true and another if false.',
      args: [
        { name: 'logical_test', description: 'Condition to evaluate (e.g. H2>=0.3)' },
        { name: 'value_if_true', description: 'Result when condition is true' },
        { name: 'value_if_false', description: 'Result when condition is false', optional: true },
      ],
      synonyms: ['condition', 'when', 'branch', 'ternary'],
      isFavorite: true,
    },
    IFS: {
      signature: 'IFS(test1, value1, [test2, value2], ...)',
      description: 'Checks multiple conditions in order and returns the first match.',
      args: [
        { name: 'test1', description: 'First condition' },
        { name: 'value1', description: 'Result if first condition is true' },
      ],
      synonyms: ['multiple conditions', 'tier', 'case', 'switch'],
    },
    AND: {
      signature: 'AND(logical1, [logical2], ...)',
      description: 'Returns TRUE only if all conditions are true.',
      args: [{ name: 'logical1', description: 'First condition to test' }],
    },
    OR: {
      signature: 'OR(logical1, [logical2], ...)',
      description: 'Returns TRUE if any condition is true.',
      args: [{ name: 'logical1', description: 'First condition to test' }],
    },
    NOT: {
      signature: 'NOT(logical)',
      description: 'Reverses TRUE to FALSE and FALSE to TRUE.',
      args: [{ name: 'logical', description: 'Condition or boolean value' }],
    },
    IFERROR: {
      signature: 'IFERROR(value, value_if_error)',
      description: 'Returns a fallback value when a formula results in an error.',
      args: [
        { name: 'value', description: 'Formula to evaluate' },
        { name: 'value_if_error', description: 'Fallback value (e.g. 0 or "")' },
      ],
      synonyms: ['fallback', 'error', 'safe', 'div/0', 'ifna'],
    },
    SUMIF: {
      signature: 'SUMIF(range, criteria, [sum_range])',
      description: 'Adds cells that meet a single condition (e.g. by Region).',
      args: [
        { name: 'range', description: 'Cells to test against criteria' },
        { name: 'criteria', description: 'Condition (e.g. "North", ">100", A2)' },
        { name: 'sum_range', description: 'Cells to sum (defaults to range)', optional: true },
      ],
      synonyms: ['sum where', 'conditional sum', 'by region', 'by category'],
      isFavorite: true,
    },
    SUMIFS: {
      signature: 'SUMIFS(sum_range, criteria_range1, criteria1, ...)',
      description: 'Adds cells that satisfy multiple conditions simultaneously.',
      args: [
        { name: 'sum_range', description: 'Numeric range to add' },
        { name: 'criteria_range1', description: 'First range to test' },
        { name: 'criteria1', description: 'First condition' },
      ],
      synonyms: ['sum multiple conditions', 'sum where'],
    },
    COUNTIF: {
      signature: 'COUNTIF(range, criteria)',
      description: 'Counts cells in a range that match a condition.',
      args: [
        { name: 'range', description: 'Range of cells to count' },
        { name: 'criteria', description: 'Condition (e.g. ">0", "Paid")' },
      ],
      synonyms: ['count where', 'conditional count'],
    },
    COUNTIFS: {
      signature: 'COUNTIFS(criteria_range1, criteria1, ...)',
      description: 'Counts rows that satisfy multiple criteria.',
      args: [
        { name: 'criteria_range1', description: 'First range to test' },
        { name: 'criteria1', description: 'First condition' },
      ],
      synonyms: ['count multiple conditions'],
    },
    AVERAGEIF: {
      signature: 'AVERAGEIF(range, criteria, [average_range])',
      description: 'Averages cells that meet a single condition.',
      args: [
        { name: 'range', description: 'Range to test against criteria' },
        { name: 'criteria', description: 'Condition to match' },
        { name: 'average_range', description: 'Cells to average', optional: true },
      ],
      synonyms: ['average where', 'conditional average'],
    },
  },
  'Lookup & Reference': {
    XLOOKUP: {
      signature: 'XLOOKUP(lookup_value, lookup_array, return_array, [if_not_found])',
      description: 'Modern lookup that finds a match in one column and returns from another.',
      args: [
        { name: 'lookup_value', description: 'Value to search for' },
        { name: 'lookup_array', description: 'Column or row to search' },
        { name: 'return_array', description: 'Column or row to return' },
        { name: 'if_not_found', description: 'Fallback value if missing', optional: true },
      ],
      synonyms: ['find', 'join', 'map', 'lookup', 'search'],
      isFavorite: true,
    },
    VLOOKUP: {
      signature: 'VLOOKUP(lookup_value, table_array, col_index_num, [range_lookup])',
      description: 'Looks up a value in the leftmost column of a table and returns a column to its right.',
      args: [
        { name: 'lookup_value', description: 'Value to search for' },
        { name: 'table_array', description: 'Lookup table range' },
        { name: 'col_index_num', description: '1-based column number to return' },
        { name: 'range_lookup', description: 'FALSE for exact match', optional: true },
      ],
      synonyms: ['vertical lookup', 'find', 'join'],
    },
    INDEX: {
      signature: 'INDEX(array, row_num, [col_num])',
      description: 'Returns the cell at a given row and column position in a range.',
      args: [
        { name: 'array', description: 'Range of cells' },
        { name: 'row_num', description: '1-based row position' },
        { name: 'col_num', description: '1-based column position', optional: true },
      ],
      synonyms: ['position', 'lookup', 'nth'],
    },
    MATCH: {
      signature: 'MATCH(lookup_value, lookup_array, [match_type])',
      description: 'Returns the 1-based position of an item in a single row or column.',
      args: [
        { name: 'lookup_value', description: 'Value to find' },
        { name: 'lookup_array', description: '1D range to search' },
        { name: 'match_type', description: '0 for exact match', optional: true },
      ],
      synonyms: ['index', 'position', 'find'],
    },
  },
  'Text & Cleaning': {
    CONCAT: {
      signature: 'CONCAT(text1, [text2], ...)',
      description: 'Combines text from multiple cells or ranges into one string.',
      args: [{ name: 'text1', description: 'First text or range' }],
      synonyms: ['combine', 'merge', 'join text'],
    },
    TEXTJOIN: {
      signature: 'TEXTJOIN(delimiter, ignore_empty, text1, [text2], ...)',
      description: 'Joins text cells with a separator, optionally skipping blanks.',
      args: [
        { name: 'delimiter', description: 'Separator text (e.g. ", ")' },
        { name: 'ignore_empty', description: 'TRUE to skip blank cells' },
        { name: 'text1', description: 'Cells or range to join' },
      ],
      synonyms: ['join with comma', 'delimiter', 'combine'],
    },
    LEFT: {
      signature: 'LEFT(text, [num_chars])',
      description: 'Extracts characters from the start of a text string.',
      args: [
        { name: 'text', description: 'Source text' },
        { name: 'num_chars', description: 'Number of characters (default 1)', optional: true },
      ],
      synonyms: ['first characters', 'prefix', 'split'],
    },
    RIGHT: {
      signature: 'RIGHT(text, [num_chars])',
      description: 'Extracts characters from the end of a text string.',
      args: [
        { name: 'text', description: 'Source text' },
        { name: 'num_chars', description: 'Number of characters (default 1)', optional: true },
      ],
      synonyms: ['last characters', 'suffix', 'split'],
    },
    MID: {
      signature: 'MID(text, start_num, num_chars)',
      description: 'Extracts characters from the middle of a text string.',
      args: [
        { name: 'text', description: 'Source text' },
        { name: 'start_num', description: '1-based starting position' },
        { name: 'num_chars', description: 'Number of characters to take' },
      ],
      synonyms: ['substring', 'middle', 'extract'],
    },
    LEN: {
      signature: 'LEN(text)',
      description: 'Returns the number of characters in a text string.',
      args: [{ name: 'text', description: 'Text cell or string' }],
      synonyms: ['length', 'characters'],
    },
    TRIM: {
      signature: 'TRIM(text)',
      description: 'Removes extra leading, trailing, and repeated internal spaces.',
      args: [{ name: 'text', description: 'Text cell to clean' }],
      synonyms: ['clean', 'whitespace', 'spaces'],
    },
    UPPER: {
      signature: 'UPPER(text)',
      description: 'Converts text to ALL UPPERCASE.',
      args: [{ name: 'text', description: 'Text cell to convert' }],
      synonyms: ['uppercase', 'caps'],
    },
    LOWER: {
      signature: 'LOWER(text)',
      description: 'Converts text to all lowercase.',
      args: [{ name: 'text', description: 'Text cell to convert' }],
      synonyms: ['lowercase'],
    },
    SUBSTITUTE: {
      signature: 'SUBSTITUTE(text, old_text, new_text, [instance_num])',
      description: 'Replaces matching text inside a string with new text.',
      args: [
        { name: 'text', description: 'Source text' },
        { name: 'old_text', description: 'Text to replace' },
        { name: 'new_text', description: 'Replacement text' },
        { name: 'instance_num', description: 'Only replace Nth match', optional: true },
      ],
      synonyms: ['replace', 'swap'],
    },
  },
  Dates: {
    TODAY: {
      signature: 'TODAY()',
      description: "Returns today's date (recalculates on open or refresh).",
      args: [],
      synonyms: ['current date', 'now', 'today'],
    },
    DATE: {
      signature: 'DATE(year, month, day)',
      description: 'Builds a valid date from year, month, and day numbers.',
      args: [
        { name: 'year', description: '4-digit year' },
        { name: 'month', description: 'Month (1-12)' },
        { name: 'day', description: 'Day of month (1-31)' },
      ],
      synonyms: ['build date', 'construct date'],
    },
    YEAR: {
      signature: 'YEAR(date)',
      description: 'Extracts the 4-digit year from a date.',
      args: [{ name: 'date', description: 'Date cell or ISO string' }],
      synonyms: ['extract year'],
    },
    MONTH: {
      signature: 'MONTH(date)',
      description: 'Extracts the month number (1–12) from a date.',
      args: [{ name: 'date', description: 'Date cell or ISO string' }],
      synonyms: ['extract month'],
    },
    DAY: {
      signature: 'DAY(date)',
      description: 'Extracts the day of the month (1–31) from a date.',
      args: [{ name: 'date', description: 'Date cell or ISO string' }],
      synonyms: ['extract day'],
    },
    EOMONTH: {
      signature: 'EOMONTH(start_date, months)',
      description: 'Returns the last day of the month, offset by a number of months.',
      args: [
        { name: 'start_date', description: 'Starting date cell' },
        { name: 'months', description: 'Months to add (0 for current month end)' },
      ],
      synonyms: ['month end', 'end of month', 'quarter'],
    },
  },
}

export const CATEGORIES = Object.keys(BY_CATEGORY)

export const FORMULA_CATALOG: CatalogEntry[] = Object.entries(BY_CATEGORY).flatMap(([category, functions]) =>
  Object.entries(functions).map(([name, entry]) => ({ kind: 'function', name, category, ...entry })),
)

/** `query` is trimmed and in lower case. A sentence finds the functions whose synonyms it holds. */
export const searchCatalog = (query: string): CatalogEntry[] =>
  FORMULA_CATALOG.filter(
    ({ name, description, category, synonyms = [] }) =>
      [name, description, category, ...synonyms].some((text) => text.toLowerCase().includes(query)) ||
      synonyms.some((synonym) => query.includes(synonym)),
  )
