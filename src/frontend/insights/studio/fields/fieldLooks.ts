import { Calendar, Globe, Hash, MapPin, Type } from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'
import type { Tone } from '@/frontend/ui/tone'
import type { FieldKind } from '@/shared/insights/fieldOverride'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'

interface FieldLook {
  icon: Icon
  tone: Tone
}

const LOOKS: Record<FieldKind, FieldLook> = {
  geo: { icon: Globe, tone: 'warm' },
  measure: { icon: Hash, tone: 'mint' },
  date: { icon: Calendar, tone: 'amber' },
  dimension: { icon: Type, tone: 'sky' },
}

/** The same in the pane and on the shelves. A field that the rows no longer have looks like a dimension. */
export const getFieldLook = (field: ClassifiedField | undefined): FieldLook => {
  const look = (field && LOOKS[field.kind]) ?? LOOKS.dimension
  const isCoordinate =
    field?.kind === 'geo' && (field.geoRole === 'latitude' || field.geoRole === 'longitude')
  return isCoordinate ? { ...look, icon: MapPin } : look
}
