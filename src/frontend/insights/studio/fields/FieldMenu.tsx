/*
 * Lets the user override a column's detected kind and geographic role. Both controls go through
 * one override function that sends the two values together to the insights store, so that a change
 * to either also settles the other.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { ChoiceButtons } from '@/frontend/insights/studio/ChoiceButtons'
import { type Choices, SelectRow } from '@/frontend/insights/style/StyleRows'
import { reportFailure } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { Truncate } from '@/frontend/ui/Truncate'
import type { FieldKind, GeoRole } from '@/shared/insights/fieldOverride'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'

const KIND_OPTIONS: Choices<FieldKind> = [
  ['measure', 'Measure'],
  ['dimension', 'Dimension'],
  ['date', 'Date / Time'],
  ['geo', 'Geographic'],
]

const GEO_ROLE_OPTIONS: Choices<GeoRole> = [
  ['none', 'None'],
  ['country', 'Country'],
  ['state', 'State / Province'],
  ['city', 'City'],
  ['postal_code', 'ZIP / Postal Code'],
  ['latitude', 'Latitude'],
  ['longitude', 'Longitude'],
]

/** Corrects what was detected about a column. */
export const FieldMenu = ({ field, onClose }: { field: ClassifiedField; onClose: () => void }) => {
  const { name, dataType, stats } = field
  // Kind and role are kept in step: a kind other than geo goes with the role none, and choosing
  // the role none turns the field into a dimension. A geo field with the role city that is set to
  // Measure is sent as measure and none. A rejected change ends up in reportFailure.
  const override = (kind: FieldKind, geoRole: GeoRole) =>
    useInsightsStore
      .getState()
      .overrideFieldClassification(name, { kind, geoRole })
      .catch((error) => reportFailure(error, 'Failed to change the field'))
  // The role sent when the kind becomes geo. A role already set is kept; a field with none gets
  // state, so a geo kind is not sent without a role.
  const placeRole = field.geoRole === 'none' ? 'state' : field.geoRole
  return (
    <>
      <header className="flex items-center gap-2">
        <Truncate className="flex-1 font-semibold">{name}</Truncate>
        <Button variant="soft" size="small" onClick={onClose}>
          Done
        </Button>
      </header>
      <p className="mb-1.5 text-muted text-sm">
        {dataType && `${dataType} · `}
        {stats.distinctCount} distinct
      </p>
      <ChoiceButtons
        takesFocus
        label="Field Type"
        choices={KIND_OPTIONS}
        value={field.kind}
        onChoose={(kind) => override(kind, kind === 'geo' ? placeRole : 'none')}
      />
      <SelectRow
        label="Geographic Role"
        choices={GEO_ROLE_OPTIONS}
        value={field.geoRole}
        onChange={(geoRole) => override(geoRole === 'none' ? 'dimension' : 'geo', geoRole)}
      />
    </>
  )
}
