/*
 * Draws the style controls of a scorecard. Each render normalizes the stored config, shows its
 * values and sends changes back through onChange, so the controls keep no state of their own. Most
 * rows are tied to one config member; the others convert a value or write two members at once. The
 * goal direction appears only in single query mode, and the ratio fields only under the custom
 * preset.
 */
import { Sparkles } from 'lucide-react'
import { bindTo } from '@/frontend/insights/bindTo'
import { NUMBER_FORMATS } from '@/frontend/insights/style/EncodingRows'
import {
  DENSITIES,
  SegmentedRow,
  SelectRow,
  StyleGroup,
  ToggleRow,
} from '@/frontend/insights/style/StyleRows'
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import { Button } from '@/frontend/ui/Button'
import { Field } from '@/frontend/ui/Field'
import { NumberField } from '@/frontend/ui/NumberField'
import { formatPolarityLabel } from '@/shared/insights/engine/scorecard/statusTexts'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { normalizeThresholds } from '@/shared/insights/scorecard/normalizeThresholds'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { VALID_POLARITIES } from '@/shared/insights/scorecard/scorecardMetric'
import { getUsualPolarity } from '@/shared/insights/scorecard/usualPolarity'

/**
 * Each first entry is a member of the config, which bind reads and writes. "as const" keeps the
 * names as literal types, so that a misspelt one fails to compile.
 */
const SWITCHES = [
  ['showHealthHeader', 'Health Header'],
  ['showPerspectives', 'Perspectives'],
  ['showBulletGauges', 'Bullet Gauges'],
  ['showSparklines', 'Sparklines'],
] as const

/**
 * Stored as ratios but edited as whole percentages: 0.95 shows as 95, and an entry of 97.4 is
 * stored as 0.97. The rounding for display matters, because 1.1 * 100 is 110.00000000000001. An
 * entry below 1 is ignored.
 */
const RATIOS = [
  ['exceededRatio', 'Exceed %'],
  ['onTrackRatio', 'On Track %'],
  ['atRiskRatio', 'At Risk %'],
] as const

export const ScorecardStyle = ({ settings, onChange, onOpenScorecardQueryBuilder }: StyleProps) => {
  const config = normalizeScorecardConfig(settings.scorecardConfig)
  // May be undefined. Only when both band fields are bound is getUsualPolarity told that there is
  // a band; one of them alone doesn't count.
  const { singleQueryBindings: bindings } = config
  // Feeds the ratio fields, and is stored along with the preset when "custom" is picked, so that
  // the config then holds the very ratios that the fields show.
  const customThresholds = normalizeThresholds(config.customThresholds)
  // Passes on only the members that changed. Nested objects such as customThresholds and
  // defaultFormat must therefore be sent whole, which is why their handlers spread the old value
  // first.
  const update = (scorecardConfig: Partial<ScorecardConfig>) => onChange({ scorecardConfig })
  // For controls that match one config member as it is. Those that convert or combine values call
  // update themselves.
  const bind = bindTo(config, update)
  // "Owners & Notes" is one switch for two members: it is on when either is, and a change sets
  // both. With only the owners shown, switching it off and on again therefore shows the notes too.
  return (
    <>
      <StyleGroup title="Structure">
        <SegmentedRow
          label="Data Mode"
          choices={[
            ['single_query', 'Single Query'],
            ['multi_metric', 'Multi-Metric'],
          ]}
          {...bind('mode')}
        />
        <SegmentedRow
          label="Layout"
          choices={[
            ['matrix', 'Matrix'],
            ['bento', 'Cards'],
          ]}
          {...bind('layoutMode')}
        />
        <SegmentedRow label="Density" choices={DENSITIES} {...bind('density')} />
      </StyleGroup>
      {SWITCHES.map(([member, label]) => (
        <ToggleRow key={member} label={label} {...bind(member)} />
      ))}
      <ToggleRow
        label="Owners & Notes"
        value={config.showOwners || config.showNotes}
        onChange={(isOn) => update({ showOwners: isOn, showNotes: isOn })}
      />
      {config.mode === 'single_query' && (
        <SelectRow
          label="Goal Direction (Polarity)"
          choices={VALID_POLARITIES.map((polarity) => [polarity, formatPolarityLabel(polarity)])}
          value={getUsualPolarity(config, Boolean(bindings?.bandMinField && bindings.bandMaxField))}
          onChange={(polarity) => update({ polarity })}
        />
      )}
      <SelectRow
        label="Threshold Preset"
        choices={[
          ['standard', 'Standard (105 / 95 / 80%)'],
          ['strict', 'Strict (102 / 98 / 90%)'],
          ['growth', 'Growth (110 / 90 / 75%)'],
          ['custom', 'Custom Thresholds…'],
        ]}
        value={config.thresholdPreset}
        onChange={(thresholdPreset) =>
          update({ thresholdPreset, ...(thresholdPreset === 'custom' && { customThresholds }) })
        }
      />
      {config.thresholdPreset === 'custom' && (
        <div className="my-1 grid gap-0.5 rounded-lg border border-line bg-surface px-2.5 py-1.5">
          {RATIOS.map(([ratio, label]) => (
            <Field key={ratio} inline label={label}>
              <NumberField
                waits
                max={300}
                step={1}
                className="w-16"
                value={Math.round(customThresholds[ratio] * 100)}
                onChange={(percent) =>
                  percent >= 1 &&
                  update({ customThresholds: { ...customThresholds, [ratio]: Math.round(percent) / 100 } })
                }
              />
            </Field>
          ))}
        </div>
      )}
      <SelectRow
        label="Health Weighting"
        choices={[
          ['balanced_perspectives', 'Balanced Pillars'],
          ['metric_weighted', 'Metric Weighted'],
          ['equal', 'Equal Weight'],
        ]}
        {...bind('weightingMode')}
      />
      <SelectRow
        label="Default Format"
        choices={NUMBER_FORMATS}
        value={config.defaultFormat?.style ?? 'auto'}
        onChange={(style) => update({ defaultFormat: { ...config.defaultFormat, style } })}
      />
      {onOpenScorecardQueryBuilder && (
        <Button
          variant="primary"
          icon={Sparkles}
          className="mt-2 w-full"
          onClick={onOpenScorecardQueryBuilder}
        >
          Build Scorecard SQL Query
        </Button>
      )}
    </>
  )
}
