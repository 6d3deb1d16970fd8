/** One for each distinct parameter of a text, however often it occurs. */
export interface SqlParameter {
  /** The token in lower case: "@Id" and "@ID" are one parameter, "@id" and ":id" are two. */
  key: string
  /** As first written. */
  token: string
  prefix: '@' | ':'
  name: string
  occurrences: number
  suggestedType: 'text' | 'number'
}

export interface SqlParameterOccurrence {
  /** As written at this place. */
  token: string
  start: number
  end: number
  /** Where SQL Server takes no expression, or adds texts together. */
  place: 'constant' | 'sum' | undefined
}

export interface SqlParameterBinding {
  /** `raw` puts the value into the SQL as typed. */
  type: 'text' | 'number' | 'null' | 'raw'
  value: string
}
