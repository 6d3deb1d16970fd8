import type { SqlDialect } from '@/shared/data/sqlDialect'

interface Statement {
  sql: string
  connectionId: string
  dialect: SqlDialect
}

type Ask = (statement: Statement) => Promise<string | null>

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
