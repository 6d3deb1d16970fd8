import type { FieldKind } from '@/shared/insights/fieldOverride'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'

const GROUPS: { id: FieldKind; label: string }[] = [
  { id: 'geo', label: 'Geographic' },
  { id: 'measure', label: 'Measures' },
  { id: 'date', label: 'Dates' },
  { id: 'dimension', label: 'Dimensions' },
]

/** The fields whose name or geographic role holds the text, by kind. A group without any is left out. */
export const groupFields = (fields: ClassifiedField[], search: string) => {
  const wanted = search.trim().toLowerCase()
  const matches = fields.filter(
    ({ name, geoRole }) =>
      name.toLowerCase().includes(wanted) || (geoRole !== 'none' && geoRole.includes(wanted)),
  )
  return GROUPS.map((group) => ({
    ...group,
    fields: matches.filter(({ kind }) => kind === group.id),
  })).filter((group) => group.fields.length > 0)
}
