/** @typedef {import('playwright-core').Page} Page */

/**
 * Saves a SQLite file as a connection, and returns its id.
 * @param {Page} page
 * @param {string} name
 * @param {string} filePath
 * @returns {Promise<string>}
 */
export const saveConnection = (page, name, filePath) =>
  page.evaluate(
    async (profile) => {
      const { workbench } = /** @type {any} */ (globalThis)
      const { id } = await workbench.connections.save({ ...profile, type: 'sqlite' })
      return id
    },
    { name, filePath },
  )

/**
 * Opens a saved connection on a fresh page.
 * @param {Page} page
 * @param {string} name
 */
export const openConnection = async (page, name) => {
  await page.reload()
  await page.getByRole('navigation', { name: 'Workspace' }).getByRole('button', { name, exact: true }).click()
}

/**
 * Saves an insight of a connection.
 * @param {Page} page
 * @param {{ connectionId: string, name: string, [member: string]: unknown }} insight
 */
export const saveInsight = (page, insight) =>
  page.evaluate((insight) => /** @type {any} */ (globalThis).workbench.insights.save(insight), insight)
