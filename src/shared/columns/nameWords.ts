/**
 * The words of a column's name, in lower case and without accents: `SKUCode`, `sku_code` and "SKU Code (2)" all give
 * sku, code. Numbers at the end are left out, since a join itself makes a `customer_id_2`. The signs of percentages
 * and currencies are words, too, and "Invoice #" is an "Invoice No".
 */
export const readNameWords = (name: string): string[] => {
  const words = name
    .normalize('NFD')
    .replace(/\p{M}+/gu, '')
    .replace(/([kMG])Wh/g, ' $1wh ')
    .replace(/([\p{Ll}\d])(\p{Lu})/gu, '$1 $2')
    .replace(/(\p{Lu})(\p{Lu}\p{Ll})/gu, '$1 $2')
    .toLowerCase()
    .replace(/ß/g, 'ss')
    .replace(/#(?!\d)/g, ' no ')
    // Before a letter, "%" belongs to a format, as in strftime('%Y', …).
    .replace(/%(?!\p{L})|\p{Sc}/gu, ' $& ')
    .split(/[^\p{L}\p{Sc}\d%]+/u)
    .filter((word) => word !== '')
  while (words.length > 1 && /^\d+$/.test(words.at(-1) ?? '')) words.pop()
  return words
}
