/** A plain table name from the name of a file or a sheet. Different names can give the same one. */
export const sanitizeSqlIdentifier = (name: string): string => {
  const plain = name
    .trim()
    .replace(/\.[^.]+$/, '')
    .replace(/[^A-Za-z0-9_]+/g, '_')
    .replace(/^_+|_+$/g, '')
  if (!plain) return 'Table_1'
  return /^[0-9]/.test(plain) ? `T_${plain}` : plain
}
