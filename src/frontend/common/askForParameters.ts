import type { SqlDialect } from '@/shared/data/sqlDialect'

interface Statement {
  sql: string
  connectionId: string
  dialect: SqlDialect
}

type Ask = (statement: Statement) => Promise<string | null>

let askInWindow: Ask | undefined

/** The workbench asks. It is built upon stores that run statements, and so can't be imported by them. */
export const askForParametersWith = (ask: Ask): void => {
  askInWindow = ask
}

/**
 * For whoever runs a statement outside the editor: the same with the values that the user gives for what it leaves
 * open, or null when they give none.
 */
export const askForParameters: Ask = async (statement) => askInWindow?.(statement) ?? null
