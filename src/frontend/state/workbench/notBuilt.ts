/**
 * Makes a placeholder action that throws when called, not when created.
 */
export const notBuilt = (action: string) => (): never => {
  throw new Error(`${action} is not built yet.`)
}
