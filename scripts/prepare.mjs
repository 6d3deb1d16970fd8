/*
 * Gets packages, browser and build ready in that order, within a turn that other starts wait for.
 */
import { ensureBrowser } from './browser.mjs'
import { ensureBuild } from './build.mjs'
import { ensurePackages } from './packages.mjs'
import { takeTurn } from './turn.mjs'

/** Installs and builds what is missing. */
export const prepare = async () => {
  const endTurn = await takeTurn()
  ensurePackages()
  process.env.TESSAREL_BROWSER = await ensureBrowser()
  await ensureBuild()
  endTurn()
}
