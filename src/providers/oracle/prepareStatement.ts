import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'

const PROGRAM =
  /^(BEGIN|DECLARE|CREATE (OR REPLACE )?((NON)?EDITIONABLE )?(PROCEDURE|FUNCTION|PACKAGE|TRIGGER|TYPE))\b/

const isProgram = (sql: string): boolean => {
  const words = tokenizeSql(sql, 'oracle').slice(0, 5)
  return PROGRAM.test(words.map(({ upper }) => upper).join(' '))
}

/** The server refuses a semicolon behind a statement, and a program without its last one. */
export const prepareStatement = (sql: string): string => {
  const text = sql.trim()
  return text.endsWith(';') && !isProgram(text) ? text.slice(0, -1) : text
}
