/** "Customer_ID", "customerId" and "CUSTOMER ID" are one key. */
export const normalizeColKey = (name: string): string => name.toLowerCase().replace(/[^a-z0-9]/g, '')

/**
 * Gives the lower-case singular: "Categories" becomes "category" and "Statuses" "status".
 * "Address" keeps its ending, and so does a name of three letters, such as "gas".
 */
export const singularizeTableName = (tableName: string): string => {
  const name = tableName.toLowerCase()
  if (name.length > 4 && name.endsWith('ies')) return `${name.slice(0, -3)}y`
  if (name.length > 4 && name.endsWith('ses')) return name.slice(0, -2)
  if (name.length > 3 && name.endsWith('s') && !name.endsWith('ss')) return name.slice(0, -1)
  return name
}
