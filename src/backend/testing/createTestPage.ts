/*
 * Joins the real services and request handlers to a test desktop, and hands back the workbench
 * through which a test calls them as a page would.
 */
import { fileURLToPath } from 'node:url'
import { registerHandlers } from '@/backend/registerHandlers'
import { createServices } from '@/backend/services'
import { createRequests } from '@/bridge/workbench'
import { createTestDesktop } from '@/desktop/testing/testDesktop'

const ROOT = fileURLToPath(new URL('../../../', import.meta.url))

/** The back end as the page sees it: every value crosses the bridge as JSON. */
export const createTestPage = () => {
  const desktop = createTestDesktop()
  const services = createServices(desktop)
  const requests = registerHandlers(desktop, services, ROOT)
  const workbench = createRequests({
    request: async (channel, args) => {
      // Spread into an object, an omitted argument stays absent, whereas the JSON of an array
      // would turn undefined into null.
      const reply = await requests.answer(channel, JSON.parse(JSON.stringify({ ...args })))
      // JSON.stringify(undefined) gives undefined, which JSON.parse would reject.
      return reply === undefined ? undefined : JSON.parse(JSON.stringify(reply))
    },
    listen: () => () => {},
  })
  return { workbench, desktop, services }
}
