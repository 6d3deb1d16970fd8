/*
 * Lists the saved brand kits beside the editor, with a button for a new one. The kits and the
 * active one come from the brand kit store, while the kit being edited is the studio store's
 * draft. Pressing an entry hands its profile to the studio store, which also handles deletion, so
 * the list keeps no state of its own and re-renders when the stores change.
 */
import { Plus, Trash2 } from 'lucide-react'
import { useMemo } from 'react'
import { useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import { generateBrandThemeTokens } from '@/frontend/appearance/colors/brandTheme'
import { Button } from '@/frontend/ui/Button'
import { Caption } from '@/frontend/ui/Caption'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import type { BrandKitProfile } from '@/shared/appearance/brandKit'
import { getInitial } from './brandKitDraft'
import { useStudioStore } from './studioStore'
import { useBrandLogo } from './useBrandLogo'

/**
 * Starting a new kit is left to the parent through onNew; the list itself doesn't touch the draft
 * for it.
 */
export const BrandKitList = ({ onNew }: { onNew: () => void }) => {
  const profiles = useBrandKitStore((state) => state.profiles)
  return (
    <div className="flex flex-col gap-2 border-line border-r pr-4">
      <Button icon={Plus} onClick={onNew}>
        New Brand Kit
      </Button>
      <Caption as="h3" className="mt-2">
        Saved Brand Kits ({profiles.length})
      </Caption>
      {profiles.length === 0 ? (
        <p className="text-pretty rounded-lg border border-hairline border-dashed p-3 text-muted text-sm">
          No saved client brand kits yet. Customize colors on the right to preview live.
        </p>
      ) : (
        // Never higher than the editor beside it.
        <ul className="-m-1 flex grow basis-0 flex-col gap-1.5 overflow-y-auto p-1">
          {profiles.map((profile) => (
            <Entry key={profile.id} profile={profile} />
          ))}
        </ul>
      )}
    </div>
  )
}

/**
 * The edited kit and the active kit are separate things: the first gets the accent border and
 * aria-current, the second the "Active" tag, and one entry can have both. Selecting and deleting
 * are sibling buttons, because a button may not contain another.
 */
const Entry = ({ profile }: { profile: BrandKitProfile }) => {
  const { id, name, primaryHex, accentHex } = profile
  // The selector yields a boolean and not the draft, so typing in the editor doesn't re-render
  // every entry, only those for which the answer flips.
  const isEdited = useStudioStore((state) => state.draft.id === id)
  const isActive = useBrandKitStore((state) => state.activeProfileId === id)
  // Read once without subscribing: an entry only calls these actions and has no need to render
  // when the store changes.
  const { selectProfile, handleDeleteProfile } = useStudioStore.getState()
  // As long as this gives no address, the entry shows the kit's initial on its primary colour
  // instead.
  const logo = useBrandLogo(profile.logoAssetId)
  // The tile and the two dots use the light theme's colours even when the app is dark, so a kit
  // looks the same in both modes. The memo spares deriving a whole theme again each time the
  // selection moves.
  const { light } = useMemo(() => generateBrandThemeTokens(primaryHex, accentHex), [primaryHex, accentHex])
  return (
    <li
      className={cx(
        'relative flex h-13 shrink-0 items-center gap-2.5 rounded-lg border bg-surface pr-1.5 pl-2 transition-colors',
        isEdited ? 'border-accent ring-1 ring-accent' : 'border-line hover:bg-surface-hover',
      )}
    >
      {logo ? (
        <img src={logo} alt="" className="size-8 shrink-0 rounded-md object-contain" />
      ) : (
        <span
          aria-hidden
          style={{ backgroundColor: light.primaryAccent, color: light.primaryAccentFg }}
          className="grid size-8 shrink-0 place-items-center rounded-md font-semibold text-lg"
        >
          {getInitial(name)}
        </span>
      )}
      <button
        type="button"
        aria-current={isEdited}
        // A second press on the kit in the editor must not undo what was typed.
        onClick={() => isEdited || selectProfile(profile)}
        className="cover min-w-0 flex-1 rounded-lg text-left"
      >
        <Truncate className="font-medium">{name}</Truncate>
        <span className="flex h-4 items-center gap-1">
          <span
            className="inset-ring inset-ring-strong/25 size-2.5 rounded-full"
            style={{ backgroundColor: light.primaryAccent }}
          />
          <span
            className="mr-1 inset-ring inset-ring-strong/25 size-2.5 rounded-full"
            style={{ backgroundColor: light.warmAccent }}
          />
          {isActive && <Tag tone="mint">Active</Tag>}
        </span>
      </button>
      <IconButton
        icon={Trash2}
        label={`Delete ${name}`}
        variant="danger"
        size="small"
        onClick={() => void handleDeleteProfile(profile)}
      />
    </li>
  )
}
