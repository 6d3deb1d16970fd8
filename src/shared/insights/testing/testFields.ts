import { describeColumn } from '@/shared/columns/describeColumn'
import type { FieldKind, GeoRole } from '@/shared/insights/fieldOverride'
import type { ClassifiedField, FieldStats } from '@/shared/insights/recognition/classifiedField'

/** A column as it was found, with five different values. */
export const fieldOf = (
  name: string,
  kind: FieldKind,
  { geoRole = 'none', ...stats }: Partial<FieldStats> & { geoRole?: GeoRole } = {},
): ClassifiedField => ({
  name,
  dataType: '',
  kind,
  geoRole,
  meaning: describeColumn({ name, dataType: kind === 'measure' ? 'int' : 'text' }),
  stats: { sampleSize: 9, nonNullCount: 9, distinctCount: 5, ...stats },
})
