import type { SqlDialect } from '@/shared/data/sqlDialect'

interface Statement {
  sql: string
  connectionId: string
  dialect: SqlDialect
}

export interface FilledStatement {
  sql: string
  /** The values given, such as "area = West". A view of the rows has to name them. */
  given?: string
}

type Ask = (statement: Statement) => Promise<FilledStatement | null>

let askInWindow: Ask | undefined

/** The workbench passes in its dialog: the stores that run statements can't import the workbench. */
export const askForParametersWith = (ask: Ask): void => {
  askInWindow = ask
}

/**
 * For statements run outside the editor: asks the user for the values of the parameters. Returns the
 * statement with the values, or null when the user gives none.
 */
export const askForParameters: Ask = async (statement) => askInWindow?.(statement) ?? null
