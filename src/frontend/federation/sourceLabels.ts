import { formatTypeLabel } from '@/frontend/common/formatTypeLabel'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import type { Tone } from '@/frontend/ui/tone'
import type { EnvironmentTag } from '@/shared/connections/connectionProfile'
import { formatCount } from '@/shared/counts'
import type { DataSourceType } from '@/shared/data/dataSourceType'

export const formatEngine = (type: DataSourceType): string =>
  type === 'access' ? 'Access' : (formatTypeLabel(type) ?? type)

/** "SQLite · Local" */
export const formatOrigin = (type: DataSourceType, environment?: EnvironmentTag): string =>
  `${formatEngine(type)} · ${getEnvironmentStyle(environment).label}`

const ENVIRONMENT_TONES: Record<EnvironmentTag, Tone> = {
  production: 'rose',
  staging: 'amber',
  local: 'mint',
}

/** Where rows are copied from, production is what stands out. */
export const getEnvTone = (environment: EnvironmentTag = 'local'): Tone => ENVIRONMENT_TONES[environment]

export const formatTableName = (schema: string | undefined, name: string): string =>
  schema && schema !== 'main' ? `${schema}.${name}` : name

/** "50k", but "1,500" */
export const formatCompactBudget = (rows: number): string =>
  rows >= 1000 && rows % 1000 === 0 ? `${rows / 1000}k` : formatCount(rows)
