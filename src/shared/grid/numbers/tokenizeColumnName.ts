/** The words of a column name: `SKUCode`, `sku_code` and `sku.code (2)` all give sku, code. */
export const tokenizeColumnName = (columnName: string): string[] => {
  const tokens = columnName
    .trimEnd()
    .replace(/\(\d+\)$/, '')
    .replace(/([A-Z])([A-Z][a-z])/g, '$1 $2')
    .replace(/([a-z0-9])([A-Z])/g, '$1 $2')
    .toLowerCase()
    .split(/[_\-./\s]+/)
    .filter((token) => token !== '')
  if (tokens.length > 1 && /^\d+$/.test(tokens.at(-1) ?? '')) tokens.pop()
  return tokens
}
