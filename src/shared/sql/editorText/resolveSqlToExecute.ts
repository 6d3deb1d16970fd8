/** The selection runs, when there is one; selecting everything is no selection. */
export const resolveSqlToExecute = (
  fullSql: string,
  selectedText = '',
): { sql: string; isSelection: boolean } => {
  const whole = fullSql.trim()
  const selection = selectedText.trim()
  return selection ? { sql: selection, isSelection: selection !== whole } : { sql: whole, isSelection: false }
}
