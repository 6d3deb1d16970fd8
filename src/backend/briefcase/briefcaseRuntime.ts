import { readFile } from 'node:fs/promises'
import { join } from 'node:path'

/** What every report carries, as built from `src/briefcase` and the window's chart library. */
export interface BriefcaseRuntime {
  styles: string
  chartLibrary: string
  script: string
}

/** By path. A file that wasn't found is looked for again. */
const cachedSources = new Map<string, string>()

const resolveSource = async (folder: string, name: string, file: string): Promise<string> => {
  const path = join(folder, file)
  const text = cachedSources.get(path) ?? (await readFile(path, 'utf8').catch(() => '')).trim()
  if (!text) throw new Error(`Offline ${name} bundle (${file}) could not be located. Checked: ${path}`)
  cachedSources.set(path, text)
  return text
}

export const readBriefcaseRuntime = async (folder: string): Promise<BriefcaseRuntime> => ({
  chartLibrary: await resolveSource(folder, 'ECharts', 'chartLibrary.js'),
  script: await resolveSource(folder, 'page', 'page.js'),
  styles: await resolveSource(folder, 'style', 'page.css'),
})
