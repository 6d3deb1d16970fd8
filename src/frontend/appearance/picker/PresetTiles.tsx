/*
 * Offers the built-in backgrounds as tiles in two sets, the curated ones and the holiday ones.
 * Both draw their presets through one tile component that gets the whole `choice`, compares what
 * is shown with its own preset, and on a click hands the preset's id to `choose`. The selection
 * isn't kept here: a click goes to the target behind `choice`, and the new `shown` comes back with
 * a later render. The holiday set also reads the date, the region and the home preference from the
 * background store.
 */
import { Ban, CalendarDays, Sparkles } from 'lucide-react'
import { useMemo } from 'react'
import { getPresetBackgroundUrl } from '@/frontend/appearance/backgroundImages'
import { useBackgroundStore } from '@/frontend/appearance/backgroundStore'
import { getInSeasonHolidays } from '@/frontend/appearance/backgrounds/holidayCalendar'
import { Caption } from '@/frontend/ui/Caption'
import { cx } from '@/frontend/ui/cx'
import { SwitchRow } from '@/frontend/ui/SwitchRow'
import {
  type BackgroundPreset,
  CURATED_BACKGROUND_PRESETS,
  HOLIDAY_BACKGROUND_PRESETS,
} from '@/shared/appearance/backgroundPresets'
import type { BackgroundChoice } from './backgroundChoice'
import { PictureTile, TileGrid } from './PictureTile'

/**
 * The first tile stands for no picture. It calls `clear`, not `choose`, because a holiday on the
 * home view has to be dismissed as well.
 */
export const CuratedTiles = ({ choice }: { choice: BackgroundChoice }) => (
  <TileGrid>
    <PictureTile
      label="None (Theme Default)"
      url={null}
      icon={Ban}
      selected={choice.shown.kind === 'none'}
      onClick={choice.clear}
    />
    {CURATED_BACKGROUND_PRESETS.map((preset) => (
      <PresetTile key={preset.id} preset={preset} chipText={preset.badge} choice={choice} />
    ))}
  </TileGrid>
)

/**
 * The list starts at yesterday, hence the `+ 1`: -1 reads index 0, 0 reads 1 and 1 reads 2. Other
 * values miss the list and fall through: 3 gives "In 3d", while -2 reads index -1, which is
 * undefined, and gives "2d ago".
 */
const formatDaysUntilChip = (days: number): string =>
  ['Yesterday', 'Today', 'Tomorrow'][days + 1] ?? (days > 0 ? `In ${days}d` : `${-days}d ago`)

/**
 * A preset that is in both lists is drawn twice, and both of its tiles are marked as selected
 * together. Keys need to be unique only within one grid.
 */
export const HolidayTiles = ({ choice }: { choice: BackgroundChoice }) => {
  const todayIso = useBackgroundStore((state) => state.todayIso)
  const regionCode = useBackgroundStore((state) => state.regionCode)
  const isAutomatic = useBackgroundStore((state) => state.homePrefs.autoSeasonalHolidays)
  const inSeason = useMemo(() => getInSeasonHolidays(todayIso, regionCode), [todayIso, regionCode])
  return (
    <div className="grid gap-3">
      {choice.scope === 'home' && (
        <SwitchRow
          label="Automatic seasonal backgrounds on Home"
          description={
            choice.holiday
              ? `Active now: ${choice.holiday.preset.greeting}`
              : 'Automatically celebrates upcoming holidays on the Connection screen'
          }
          checked={isAutomatic}
          onChange={useBackgroundStore.getState().setAutoSeasonalHolidays}
          className="rounded-lg border border-line bg-subtle"
        />
      )}
      {inSeason.length > 0 && (
        <section>
          <header className="mb-2 flex items-center justify-between">
            <Caption as="h3">
              <CalendarDays className="size-3" />
              In Season Now
            </Caption>
            <span className="text-muted text-xs">{inSeason.length} upcoming</span>
          </header>
          <TileGrid>
            {inSeason.map(({ preset, daysUntil }) => (
              <PresetTile
                key={preset.id}
                preset={preset}
                chipText={formatDaysUntilChip(daysUntil)}
                choice={choice}
              />
            ))}
          </TileGrid>
        </section>
      )}
      <section>
        <Caption as="h3" className="mb-2">
          All Seasonal ({HOLIDAY_BACKGROUND_PRESETS.length})
        </Caption>
        <TileGrid>
          {HOLIDAY_BACKGROUND_PRESETS.map((preset) => (
            <PresetTile key={preset.id} preset={preset} choice={choice} />
          ))}
        </TileGrid>
      </section>
    </div>
  )
}

interface PresetTileProps {
  preset: BackgroundPreset
  chipText?: string | undefined
  choice: BackgroundChoice
}

const badge = 'flex h-4 items-center gap-0.5 whitespace-nowrap rounded-sm px-1 font-semibold text-2xs'

/**
 * The Auto badge compares preset objects, so it relies on the holiday holding the very object from
 * the preset list; a copy would lose the badge. Selection compares ids and would survive that.
 */
const PresetTile = ({ preset, chipText, choice: { shown, holiday, choose } }: PresetTileProps) => (
  <PictureTile
    label={preset.label}
    url={getPresetBackgroundUrl(preset)}
    badges={
      <span className="flex flex-wrap gap-0.5">
        {holiday?.preset === preset && (
          <span className={cx(badge, 'bg-accent text-accent-fg uppercase')}>
            <Sparkles className="size-2.5" />
            Auto
          </span>
        )}
        {chipText && <span className={cx(badge, 'bg-surface/90 text-strong')}>{chipText}</span>}
      </span>
    }
    selected={shown.kind === 'preset' && shown.presetId === preset.id}
    onClick={() => choose({ kind: 'preset', presetId: preset.id })}
  />
)
