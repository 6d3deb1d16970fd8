/** The form in which places are looked up: without accents, case and punctuation. */
export const normalizeGeoKey = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/[.,\s]+/g, ' ')
    .trim()
