/*
 * Guesses from its name whether a parameter is a text or a number. Words for texts are tried
 * first, then whole numeric names and numeric endings; a name that fits nothing is a text.
 */
import { wordsOf } from '@/shared/wordsOf'

/**
 * Has no anchors, so a word counts anywhere in the name: "StatusId" is a text through "status"
 * despite its ending.
 */
const TEXT_NAME_RE = new RegExp(
  [
    'email|mail|name|first|last|company|org|title|desc|description|note|notes|text|str|string|search|query',
    'term|keyword|filter|pattern|like|city|state|country|region|addr|address|street|zip|postal|phone|mobile',
    'fax|status|type|kind|category|code|sku|slug|url|path|tag|label|role|user|username|login|password|pass',
    'token|key|guid|uuid|prefix|suffix|comment|message|subject|body|partner',
  ].join('|'),
  'i',
)

const NUMERIC_NAME_EXACT = new Set(
  wordsOf(`
    id age qty quantity count limit top offset page pagesize year month day amount price cost total rate
    score rank min max num number index idx port days hours minutes seconds size length width height weight
    salary revenue profit budget discount tax percent pct
  `),
)

/**
 * Needs no word boundary: "CustomerId" ends in "id", "max_qty" in "qty".
 */
const NUMERIC_NAME_SUFFIX_RE = /(id|count|num|qty|amount|price|total|limit|age|year|days|rate)$/i

/** Guesses a parameter's type from its name. Text wins: a UserId may be anything, an OrderCount not. */
export const suggestParameterTypeByName = (name: string): 'text' | 'number' => {
  if (TEXT_NAME_RE.test(name)) return 'text'
  return NUMERIC_NAME_EXACT.has(name.toLowerCase()) || NUMERIC_NAME_SUFFIX_RE.test(name) ? 'number' : 'text'
}
