/*
 * Scores catalog tables by how closely they relate to the user's question, the current SQL and the
 * selected tables. Keywords and referenced names are worked out once, when the scorer is made; the
 * function it returns then rates one table per call and shares a cache of column scores between
 * calls. Points add up, and a reference in the SQL (140) outweighs a selection (100), which
 * outweighs one keyword equal to the table's name (40).
 */
import type { SchemaContextOptions } from '@/shared/ai/schemaContext'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { wordsOf } from '@/shared/wordsOf'

const STOP_WORDS = new Set(
  wordsOf(`the and for from with where show list get find all top per total count sum avg select query table rows
   inner left right join group order having desc asc not null first last convert sql tsql access`),
)

/** Access names a linked table by its schema, an underscore and its name. */
const splitLinkedName = (word: string): { schema: string; name: string } | undefined => {
  // The first underscore divides, so `dbo_order_items` gives `dbo` and `order_items`. An
  // underscore at the start, or with nothing after it, gives undefined.
  const at = word.indexOf('_')
  return at > 0 && at < word.length - 1 ? { schema: word.slice(0, at), name: word.slice(at + 1) } : undefined
}

export const extractSqlReferencedTokens = (sql = ''): Set<string> => {
  const tokens = new Set<string>()
  for (const piece of sql.toLowerCase().split(/[^a-z0-9_.]+/)) {
    // A dotted piece counts whole and in parts: `dbo.orders` adds itself, `dbo` and `orders`.
    // `dbo_orders` adds itself, `dbo.orders` and `orders`, so either spelling finds the table.
    for (const word of [piece, ...piece.split('.')]) {
      if (word.length < 2) continue
      tokens.add(word)
      const linked = splitLinkedName(word)
      if (linked) tokens.add(`${linked.schema}.${linked.name}`).add(linked.name)
    }
  }
  return tokens
}

const isKeyword = (word: string) => word.length >= 3 && !STOP_WORDS.has(word)

const extractPromptKeywords = (...texts: (string | undefined)[]): string[] => {
  const words = texts.join(' ').toLowerCase().split(/\W+/).filter(isKeyword)
  // The second filter is needed because splitting can yield an empty text, a short word or a stop
  // word: `sales_top` adds no `top`.
  return [...new Set(words.flatMap((word) => [word, splitLinkedName(word)?.name ?? '']).filter(isKeyword))]
}

/** Returns how much a table has to do with the question, the query and the selection. */
export const createRelevanceScorer = (options: SchemaContextOptions): ((table: CatalogTable) => number) => {
  const keywords = extractPromptKeywords(options.promptHint, options.currentSql, options.currentSqlError)
  const referenced = extractSqlReferencedTokens(options.currentSql)
  const selected = new Set(options.selectedTables?.map((name) => name.toLowerCase()))

  // The same column names come back in table after table.
  const columnScores = new Map<string, number>()
  const scoreColumn = (columnName: string): number => {
    const known = columnScores.get(columnName)
    if (known !== undefined) return known
    const name = columnName.toLowerCase()
    let score = 0
    // With the keywords `order` and `order_id`, the column `order_id` scores 4 + 8 = 12.
    for (const keyword of keywords) if (name.includes(keyword)) score += name === keyword ? 8 : 4
    columnScores.set(columnName, score)
    return score
  }

  return (table) => {
    const name = table.name.toLowerCase()
    const full = table.fullName.toLowerCase()
    const spellings = [name, full, table.schema ? `${table.schema.toLowerCase()}_${name}` : name]
    // One point puts a plain table ahead of other kinds when nothing else separates them.
    let score = table.kind === 'table' ? 1 : 0
    if (selected.has(name) || selected.has(full)) score += 100
    if (spellings.some((spelling) => referenced.has(spelling))) score += 140
    for (const keyword of keywords) {
      if (spellings.includes(keyword)) score += 40
      else if (name.includes(keyword)) score += 15
    }
    for (const column of table.columns) score += scoreColumn(column.name)
    return score
  }
}
