/*
 * Holds the worksheet functions that the formula picker offers and makes them searchable. The
 * nested table is written by hand, by category and signature, and is flattened once, when the
 * module loads, into a list of entries whose fields have the same shape as those of a modeling
 * recipe. A search filters that list and keeps its order, so the table's order is also the order
 * of the results. It looks both ways: for the query inside an entry's texts, and for a synonym
 * inside the query. An empty query therefore finds everything.
 */
import type { ModelingRecipe } from './modelingRecipes'

/**
 * What is written by hand about one function. Its name and category aren't repeated here, because
 * they are derived from the two keys under which the record stands. A function without fields,
 * such as TODAY, needs an empty `args` record and not a missing one, since its members are read
 * without a check.
 */
interface FunctionDescription {
  /**
   * Searched as well as shown: the query must occur in it as a whole, regardless of case.
   * "leftmost" finds VLOOKUP this way, though none of its synonyms says so. A longer sentence
   * hardly ever occurs in a description, so for sentences the synonyms have to do the work.
   */
  description: string
  /** The fields that the builder offers, which may be fewer than the signature allows. */
  args: Record<string, string>
  /** More words under which a search finds it. */
  synonyms?: string[]
  /**
   * Absent rather than false for the other functions, as the type admits only `true`. It is copied
   * to the catalog entry unchanged, and the search neither looks at it nor moves such functions to
   * the front.
   */
  isFavorite?: true
}

/** By category, then by signature, in which optional arguments stand in brackets. */
const DESCRIPTIONS: Record<string, Record<string, FunctionDescription>> = {
  'Totals & Math': {
    'SUM(number1, [number2], ...)': {
      description: 'Adds all numbers in a range or list of cells.',
      args: { range: 'Cells or range to add together' },
      synonyms: ['total', 'add', 'plus', 'sum'],
      isFavorite: true,
    },
    'AVERAGE(number1, [number2], ...)': {
      description: 'Returns the arithmetic mean of numeric cells.',
      args: { range: 'Cells or range to average' },
      synonyms: ['mean', 'avg', 'average'],
      isFavorite: true,
    },
    'COUNT(value1, [value2], ...)': {
      description: 'Counts how many cells contain numbers or dates.',
      args: { range: 'Cells or range to count' },
      synonyms: ['count', 'how many', 'numbers'],
      isFavorite: true,
    },
    'COUNTA(value1, [value2], ...)': {
      description: 'Counts all non-empty cells (text, numbers, dates, booleans).',
      args: { range: 'Cells or range to count' },
      synonyms: ['non-empty', 'count text', 'filled'],
    },
    'COUNTBLANK(range)': {
      description: 'Counts empty or blank cells in a range.',
      args: { range: 'Range to inspect for blanks' },
      synonyms: ['blank', 'empty', 'missing'],
    },
    'MIN(number1, [number2], ...)': {
      description: 'Returns the smallest number in a range.',
      args: { range: 'Cells or range to scan' },
      synonyms: ['minimum', 'lowest', 'smallest'],
    },
    'MAX(number1, [number2], ...)': {
      description: 'Returns the largest number in a range.',
      args: { range: 'Cells or range to scan' },
      synonyms: ['maximum', 'highest', 'largest'],
    },
    'MEDIAN(number1, [number2], ...)': {
      description: 'Returns the middle number in a set of values.',
      args: { range: 'Cells or range of numbers' },
      synonyms: ['middle', 'median'],
    },
    'ROUND(number, num_digits)': {
      description: 'Rounds a number to a specified number of decimal places.',
      args: { number: 'Value or cell to round', num_digits: 'Number of decimal places (e.g. 2)' },
      synonyms: ['round', 'decimals'],
    },
    'ABS(number)': {
      description: 'Returns the absolute (non-negative) value of a number.',
      args: { number: 'Numeric value or cell' },
      synonyms: ['absolute', 'positive'],
    },
    'SUMPRODUCT(array1, [array2], ...)': {
      description: 'Multiplies corresponding cells in ranges and sums the products.',
      args: {
        array1: 'First numeric range (e.g. Quantity)',
        array2: 'Second numeric range (e.g. Unit Price)',
      },
      synonyms: ['weighted', 'multiply and sum', 'dot product'],
    },
  },
  'Logic & Conditional': {
    'IF(logical_test, value_if_true, [value_if_false])': {
      description: 'Returns one value if a condition is true and another if false.',
      args: {
        logical_test: 'Condition to evaluate (e.g. H2>=0.3)',
        value_if_true: 'Result when condition is true',
        value_if_false: 'Result when condition is false',
      },
      synonyms: ['condition', 'when', 'branch', 'ternary'],
      isFavorite: true,
    },
    'IFS(test1, value1, [test2, value2], ...)': {
      description: 'Checks multiple conditions in order and returns the first match.',
      args: { test1: 'First condition', value1: 'Result if first condition is true' },
      synonyms: ['multiple conditions', 'tier', 'case', 'switch'],
    },
    'AND(logical1, [logical2], ...)': {
      description: 'Returns TRUE only if all conditions are true.',
      args: { logical1: 'First condition to test' },
    },
    'OR(logical1, [logical2], ...)': {
      description: 'Returns TRUE if any condition is true.',
      args: { logical1: 'First condition to test' },
    },
    'NOT(logical)': {
      description: 'Reverses TRUE to FALSE and FALSE to TRUE.',
      args: { logical: 'Condition or boolean value' },
    },
    'IFERROR(value, value_if_error)': {
      description: 'Returns a fallback value when a formula results in an error.',
      args: { value: 'Formula to evaluate', value_if_error: 'Fallback value (e.g. 0 or "")' },
      synonyms: ['fallback', 'error', 'safe', 'div/0', 'ifna'],
    },
    'SUMIF(range, criteria, [sum_range])': {
      description: 'Adds cells that meet a single condition (e.g. by Region).',
      args: {
        range: 'Cells to test against criteria',
        criteria: 'Condition (e.g. "North", ">100", A2)',
        sum_range: 'Cells to sum (defaults to range)',
      },
      synonyms: ['sum where', 'conditional sum', 'by region', 'by category'],
      isFavorite: true,
    },
    'SUMIFS(sum_range, criteria_range1, criteria1, ...)': {
      description: 'Adds cells that satisfy multiple conditions simultaneously.',
      args: {
        sum_range: 'Numeric range to add',
        criteria_range1: 'First range to test',
        criteria1: 'First condition',
      },
      synonyms: ['sum multiple conditions', 'sum where'],
    },
    'COUNTIF(range, criteria)': {
      description: 'Counts cells in a range that match a condition.',
      args: { range: 'Range of cells to count', criteria: 'Condition (e.g. ">0", "Paid")' },
      synonyms: ['count where', 'conditional count'],
    },
    'COUNTIFS(criteria_range1, criteria1, ...)': {
      description: 'Counts rows that satisfy multiple criteria.',
      args: { criteria_range1: 'First range to test', criteria1: 'First condition' },
      synonyms: ['count multiple conditions'],
    },
    'AVERAGEIF(range, criteria, [average_range])': {
      description: 'Averages cells that meet a single condition.',
      args: {
        range: 'Range to test against criteria',
        criteria: 'Condition to match',
        average_range: 'Cells to average',
      },
      synonyms: ['average where', 'conditional average'],
    },
  },
  'Lookup & Reference': {
    'XLOOKUP(lookup_value, lookup_array, return_array, [if_not_found])': {
      description: 'Modern lookup that finds a match in one column and returns from another.',
      args: {
        lookup_value: 'Value to search for',
        lookup_array: 'Column or row to search',
        return_array: 'Column or row to return',
        if_not_found: 'Fallback value if missing',
      },
      synonyms: ['find', 'join', 'map', 'lookup', 'search'],
      isFavorite: true,
    },
    'VLOOKUP(lookup_value, table_array, col_index_num, [range_lookup])': {
      description: 'Looks up a value in the leftmost column of a table and returns a column to its right.',
      args: {
        lookup_value: 'Value to search for',
        table_array: 'Lookup table range',
        col_index_num: '1-based column number to return',
        range_lookup: 'FALSE for exact match',
      },
      synonyms: ['vertical lookup', 'find', 'join'],
    },
    'INDEX(array, row_num, [col_num])': {
      description: 'Returns the cell at a given row and column position in a range.',
      args: { array: 'Range of cells', row_num: '1-based row position', col_num: '1-based column position' },
      synonyms: ['position', 'lookup', 'nth'],
    },
    'MATCH(lookup_value, lookup_array, [match_type])': {
      description: 'Returns the 1-based position of an item in a single row or column.',
      args: {
        lookup_value: 'Value to find',
        lookup_array: '1D range to search',
        match_type: '0 for exact match',
      },
      synonyms: ['index', 'position', 'find'],
    },
  },
  'Text & Cleaning': {
    'CONCAT(text1, [text2], ...)': {
      description: 'Combines text from multiple cells or ranges into one string.',
      args: { text1: 'First text or range' },
      synonyms: ['combine', 'merge', 'join text'],
    },
    'TEXTJOIN(delimiter, ignore_empty, text1, [text2], ...)': {
      description: 'Joins text cells with a separator, optionally skipping blanks.',
      args: {
        delimiter: 'Separator text (e.g. ", ")',
        ignore_empty: 'TRUE to skip blank cells',
        text1: 'Cells or range to join',
      },
      synonyms: ['join with comma', 'delimiter', 'combine'],
    },
    'LEFT(text, [num_chars])': {
      description: 'Extracts characters from the start of a text string.',
      args: { text: 'Source text', num_chars: 'Number of characters (default 1)' },
      synonyms: ['first characters', 'prefix', 'split'],
    },
    'RIGHT(text, [num_chars])': {
      description: 'Extracts characters from the end of a text string.',
      args: { text: 'Source text', num_chars: 'Number of characters (default 1)' },
      synonyms: ['last characters', 'suffix', 'split'],
    },
    'MID(text, start_num, num_chars)': {
      description: 'Extracts characters from the middle of a text string.',
      args: {
        text: 'Source text',
        start_num: '1-based starting position',
        num_chars: 'Number of characters to take',
      },
      synonyms: ['substring', 'middle', 'extract'],
    },
    'LEN(text)': {
      description: 'Returns the number of characters in a text string.',
      args: { text: 'Text cell or string' },
      synonyms: ['length', 'characters'],
    },
    'TRIM(text)': {
      description: 'Removes extra leading, trailing, and repeated internal spaces.',
      args: { text: 'Text cell to clean' },
      synonyms: ['clean', 'whitespace', 'spaces'],
    },
    'UPPER(text)': {
      description: 'Converts text to ALL UPPERCASE.',
      args: { text: 'Text cell to convert' },
      synonyms: ['uppercase', 'caps'],
    },
    'LOWER(text)': {
      description: 'Converts text to all lowercase.',
      args: { text: 'Text cell to convert' },
      synonyms: ['lowercase'],
    },
    'SUBSTITUTE(text, old_text, new_text, [instance_num])': {
      description: 'Replaces matching text inside a string with new text.',
      args: {
        text: 'Source text',
        old_text: 'Text to replace',
        new_text: 'Replacement text',
        instance_num: 'Only replace Nth match',
      },
      synonyms: ['replace', 'swap'],
    },
  },
  Dates: {
    'TODAY()': {
      description: "Returns today's date (recalculates on open or refresh).",
      args: {},
      synonyms: ['current date', 'now', 'today'],
    },
    'DATE(year, month, day)': {
      description: 'Builds a valid date from year, month, and day numbers.',
      args: { year: '4-digit year', month: 'Month (1-12)', day: 'Day of month (1-31)' },
      synonyms: ['build date', 'construct date'],
    },
    'YEAR(date)': {
      description: 'Extracts the 4-digit year from a date.',
      args: { date: 'Date cell or ISO string' },
      synonyms: ['extract year'],
    },
    'MONTH(date)': {
      description: 'Extracts the month number (1–12) from a date.',
      args: { date: 'Date cell or ISO string' },
      synonyms: ['extract month'],
    },
    'DAY(date)': {
      description: 'Extracts the day of the month (1–31) from a date.',
      args: { date: 'Date cell or ISO string' },
      synonyms: ['extract day'],
    },
    'EOMONTH(start_date, months)': {
      description: 'Returns the last day of the month, offset by a number of months.',
      args: { start_date: 'Starting date cell', months: 'Months to add (0 for current month end)' },
      synonyms: ['month end', 'end of month', 'quarter'],
    },
  },
}

/**
 * The categories in the order in which the table declares them, since string keys like these keep
 * their insertion order. They are the same texts as the `category` of the entries, so the two can
 * be compared directly. useFormulaPicker names 'Totals & Math' literally as the category that is
 * open at first; a change to that key has to be made there too.
 */
export const CATEGORIES = Object.keys(DESCRIPTIONS)

/**
 * One function, ready for the picker. `args` is left out of the inherited members because it
 * changes its shape: the table has a record from key to hint, while an entry has a list of fields
 * like a recipe's. Description, synonyms and the favorite mark are taken over as they are.
 */
export interface CatalogEntry extends Omit<FunctionDescription, 'args'> {
  /**
   * Tells a function from a recipe, whose `kind` is 'recipe', wherever the two types are mixed in
   * one union.
   */
  kind: 'function'
  /**
   * The signature up to its first parenthesis: 'EOMONTH(start_date, months)' gives 'EOMONTH', and
   * 'TODAY()' gives 'TODAY'.
   */
  name: string
  /**
   * The outer key of the table. It is searched too, so "dates" finds each function of that
   * category, whatever its own texts say.
   */
  category: string
  /**
   * The inner key of the table, unchanged, with its brackets and dots. It isn't among the searched
   * texts, so the name of an argument finds a function only if the description, a synonym or
   * another searched text has it too. The brackets matter beyond display, because they decide
   * which fields are labelled as optional.
   */
  signature: string
  /**
   * The fields in the order of the table's record. They needn't cover the signature or even use
   * its names: SUM has the single field `range`, although its signature speaks of number1 and
   * number2. Unlike the fields of some recipes, they never carry a `defaultColHint`.
   */
  args: ModelingRecipe['args']
}

/**
 * Flattens the table to one entry per signature. `args` is taken out before the rest is spread, so
 * that only the converted list reaches the entry. A field counts as optional if its key stands
 * alone in brackets: for 'SUMIF(range, criteria, [sum_range])' the labels become "range",
 * "criteria" and "sum_range (opt)". A key inside a bracketed group, like test2 in '[test2,
 * value2]', would not be marked. The synonyms must be written in lower case, because the search
 * compares them with the lower-case query without converting them when it looks for them inside
 * it.
 */
export const FORMULA_CATALOG = Object.entries(DESCRIPTIONS).flatMap(([category, functions]) =>
  Object.entries(functions).map(
    ([signature, { args, ...entry }]): CatalogEntry => ({
      kind: 'function',
      name: signature.replace(/\(.*/, ''),
      category,
      signature,
      ...entry,
      args: Object.entries(args).map(([key, placeholder]) => ({
        key,
        label: signature.includes(`[${key}]`) ? `${key} (opt)` : key,
        placeholder,
      })),
    }),
  ),
)

/** `query` is trimmed and in lower case. A sentence finds the functions whose synonyms it holds. */
export const searchCatalog = (query: string): CatalogEntry[] =>
  FORMULA_CATALOG.filter(
    ({ name, description, category, synonyms = [] }) =>
      [name, description, category, ...synonyms].some((text) => text.toLowerCase().includes(query)) ||
      synonyms.some((synonym) => query.includes(synonym)),
  )
