/*
 * Shows what a brand kit's draft would look like as a small workspace, once in light and once in
 * dark. The draft's two colours are turned into two sets of theme tokens, and each card paints its
 * own set onto its root element, leaving the rest of the page in its current theme. The name, logo
 * and footer come from the draft and its logo directly.
 */
import { useCallback, useMemo } from 'react'
import { generateBrandThemeTokens } from '@/frontend/appearance/colors/brandTheme'
import { paintElement } from '@/frontend/appearance/paintElement'
import type { ResolvedMode } from '@/frontend/appearance/themeMode'
import { Caption } from '@/frontend/ui/Caption'
import type { ThemeTokens } from '@/shared/appearance/themeTokens'
import { type BrandKitDraft, getInitial, getPreviewFooter } from './brandKitDraft'

/**
 * The first bar is 76% high and takes --chart-series-1, the last 64% and --chart-series-8. A CSS
 * variable resolves where it is used, so one array serves both cards. Heights double as React keys
 * below, so no two may be equal.
 */
const PREVIEW_BARS = [76, 58, 90, 46, 68, 82, 52, 64].map((percent, index) => ({
  height: `${percent}%`,
  backgroundColor: `var(--chart-series-${index + 1})`,
}))

interface BrandPreviewProps {
  draft: BrandKitDraft
  /**
   * Without a logo the card shows the initial of the draft's name.
   */
  logo: string | undefined
}

/** The two themes that a kit's colours give, before they are saved. */
export const BrandPreview = ({ draft, logo }: BrandPreviewProps) => {
  // The colours are taken out as strings because the draft may be a new object after each
  // keystroke. While the strings stay equal, the memo returns the same tokens, and the cards have
  // no cause to repaint.
  const [primary, accent] = [draft.primary.hex, draft.accent.hex]
  const { light, dark } = useMemo(() => generateBrandThemeTokens(primary, accent), [primary, accent])
  return (
    <section>
      <header className="mb-2 flex items-center justify-between gap-2">
        <Caption as="h3">Live Light / Dark + 8-Series Chart Preview</Caption>
        <span className="truncate text-muted text-xs">Updates automatically from your colors</span>
      </header>
      <div className="grid grid-cols-2 gap-3">
        <MiniWorkspacePreviewCard mode="light" tokens={light} draft={draft} logo={logo} />
        <MiniWorkspacePreviewCard mode="dark" tokens={dark} draft={draft} logo={logo} />
      </div>
    </section>
  )
}

/**
 * Takes its mode as a prop, because a card has to show a mode that the page may not be in.
 */
const MiniWorkspacePreviewCard = ({
  mode,
  tokens,
  draft,
  logo,
}: BrandPreviewProps & { mode: ResolvedMode; tokens: ThemeTokens }) => {
  // React calls a ref callback again when its identity changes. Tying that to tokens and mode
  // repaints the card when a colour changes, and skips it when only the name does. With an inline
  // function every render would repaint.
  const paint = useCallback(
    (card: HTMLElement | null) => {
      // React passes null when it detaches the old callback or removes the card.
      if (card) paintElement(card, tokens, mode)
    },
    [tokens, mode],
  )
  // Serves both as the figure's accessible name and as the badge in its header.
  const modeLabel = mode === 'light' ? 'Light' : 'Dark'
  return (
    <figure
      ref={paint}
      aria-label={modeLabel}
      className="rounded-xl border border-hairline bg-shell p-1.5 text-strong"
    >
      <div className="rounded-lg border border-line bg-surface px-2.5 pt-2 pb-1.5">
        <div className="flex items-center gap-2 border-warm border-b-2 pb-2">
          {logo ? (
            <img src={logo} alt="" className="h-5 max-w-20 object-contain" />
          ) : (
            <span className="grid size-5 shrink-0 place-items-center rounded-sm bg-accent font-semibold text-accent-fg text-xs">
              {getInitial(draft.name)}
            </span>
          )}
          <span className="flex-1 truncate font-semibold text-sm">
            {draft.name.trim() || 'Client Workspace'}
          </span>
          <span className="rounded-full bg-accent px-2 font-semibold text-2xs text-accent-fg">
            {modeLabel}
          </span>
        </div>
        <div className="my-1.5 flex items-baseline justify-between">
          <span className="font-semibold text-xs">Executive Summary</span>
          <span className="text-2xs text-secondary">8-Series Chart</span>
        </div>
        <div className="flex h-16 items-end gap-1.5 rounded-md border border-line bg-subtle px-2">
          {PREVIEW_BARS.map((bar) => (
            <span key={bar.height} style={bar} className="flex-1 rounded-t-[3px]" />
          ))}
        </div>
        <div className="my-1.5 flex justify-around px-1.5">
          {PREVIEW_BARS.map(({ backgroundColor }) => (
            <span key={backgroundColor} style={{ backgroundColor }} className="size-2 rounded-full" />
          ))}
        </div>
        <p className="truncate border-line border-t pt-1 text-2xs text-muted">{getPreviewFooter(draft)}</p>
      </div>
    </figure>
  )
}
