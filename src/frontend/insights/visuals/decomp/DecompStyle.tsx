/*
 * Draws the settings rows of the tree. The rows read from one normalized config, and a change goes
 * out through `props.onChange` as a patch under `decompConfig`. The new settings then come back as
 * props, so no state is held here.
 */
import { bindTo } from '@/frontend/insights/bindTo'
import { ColorBlock, MainColorRow, PaletteDropdown } from '@/frontend/insights/style/ColorSettings'
import { NumberFormatRow } from '@/frontend/insights/style/EncodingRows'
import { DENSITIES, SegmentedRow, SelectRow, ToggleRow } from '@/frontend/insights/style/StyleRows'
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'

/**
 * Select choices are strings, so the counts are written as text. 0 means no limit and gets its own
 * label, while 8 becomes "Top 8 + Other".
 */
const NODE_COUNTS = [5, 8, 10, 15, 0].map(
  (count) => [String(count), count > 0 ? `Top ${count} + Other` : 'Show All'] as const,
)

export const DecompStyle = (props: StyleProps) => {
  const config = normalizeDecompConfig(props.settings.decompConfig)
  // Decides which colour row follows the mode: one accent for the active path and for heat, a
  // palette for colours by level, and neither for positive and negative.
  const { colorMode } = config
  // Wraps a changed option as a `decompConfig` patch. The node limit can't use this binding as it
  // is, because the config holds a number and the select a string: 10 is shown as "10" and turned
  // back with `Number`.
  const bind = bindTo(config, (decompConfig) => props.onChange({ decompConfig }))
  return (
    <>
      <ColorBlock {...props} isSingle>
        <SelectRow
          label="Color Mode"
          choices={[
            ['active_path', 'Active Path'],
            ['by_level', 'By Level'],
            ['heat_intensity', 'Heat Intensity'],
            ['semantic', 'Positive / Negative'],
          ]}
          {...bind('colorMode')}
        />
        {(colorMode === 'active_path' || colorMode === 'heat_intensity') && (
          <MainColorRow {...props} label="Bar Accent" />
        )}
        {colorMode === 'by_level' && <PaletteDropdown {...props} />}
      </ColorBlock>
      <SegmentedRow
        label="Bar Scale"
        choices={[
          ['parent', 'Parent'],
          ['root', 'Root'],
          ['level_max', 'Max'],
        ]}
        {...bind('scaleMode')}
      />
      <ToggleRow label="Show % of Parent" {...bind('showPercentOfParent')} />
      <ToggleRow label="Show % of Total" {...bind('showPercentOfTotal')} />
      <SelectRow
        label="Max Nodes / Level"
        choices={NODE_COUNTS}
        value={String(config.maxNodesPerLevel)}
        onChange={(count) => props.onChange({ decompConfig: { maxNodesPerLevel: Number(count) } })}
      />
      <SelectRow
        label="Sort Order"
        choices={[
          ['desc', 'Value (High → Low)'],
          ['asc', 'Value (Low → High)'],
          ['alpha', 'Category (A → Z)'],
        ]}
        {...bind('sortOrder')}
      />
      <SegmentedRow
        label="Connector Style"
        choices={[
          ['ribbon', 'Ribbon'],
          ['line', 'Line'],
        ]}
        {...bind('connectorStyle')}
      />
      <SegmentedRow label="Density" choices={DENSITIES} {...bind('density')} />
      <ToggleRow label="Auto-Pan on Expand" {...bind('autoPan')} />
      <NumberFormatRow {...props} />
    </>
  )
}
