/** A table or view of one connection. */
export interface TableRef {
  connectionId: string
  /** Empty when the source has no schemas. */
  schema: string
  tableName: string
}
