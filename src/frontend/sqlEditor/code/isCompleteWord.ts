import { isSqlWord } from '@/frontend/common/sql/sqlLanguage'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { isCatalogName } from '@/shared/sql/completion/catalogIndex'

const countUses = (word: string, text: string): number => {
  const pattern = `(?<![\\p{L}\\d_$])${word.replaceAll('$', '\\$')}(?![\\p{L}\\d_$])`
  return text.match(new RegExp(pattern, 'giu'))?.length ?? 0
}

/** Whether a word is finished: SQL or the catalog knows it, or the text uses it more than once. */
export const isCompleteWord = (word: string, text: string, catalog: SchemaCatalog | undefined): boolean =>
  isSqlWord(word) || isCatalogName(catalog, word) || countUses(word, text) > 1
