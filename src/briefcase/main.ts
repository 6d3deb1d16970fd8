import type { BriefcasePayload } from '@/shared/exports/briefcasePayload'
import { showReport } from './showReport'
import './styles/page.css'
import './styles/tiles.css'

const EMPTY: BriefcasePayload = {
  title: 'Executive Briefcase',
  generatedAt: '',
  defaultThemeMode: 'light',
  lightTokens: {},
  darkTokens: {},
  tiles: [],
}

const readPayload = (json: string): BriefcasePayload | undefined => {
  try {
    return { ...EMPTY, ...JSON.parse(json || '{}') }
  } catch {
    return undefined
  }
}

const root = document.getElementById('briefcase-root')
const data = document.getElementById('briefcase-data')
if (root && data) {
  const payload = readPayload(data.textContent)
  if (payload) showReport(root, payload)
  else root.textContent = 'Failed to parse Executive Briefcase data.'
}
