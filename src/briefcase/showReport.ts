import type { BriefcasePayload } from '@/shared/exports/briefcasePayload'
import { renderControlsBar } from './controlsBar'
import { html } from './elements'
import { renderFooter, renderHeader } from './frame'
import type { BriefcasePageState, Page } from './pageState'
import { applyThemeTokens, renderBackground } from './pageTheme'
import { renderTile } from './tiles/renderTile'
import type { Mount } from './tiles/tileView'

const findKeyed = (root: HTMLElement) =>
  new Map(Array.from(root.querySelectorAll<HTMLElement>('[data-key]'), (one) => [one.dataset.key, one]))

/** Notes the focus and the scroll positions. Returns a function that restores them after a redraw. */
const notePlace = (root: HTMLElement): (() => void) => {
  const { scrollX, scrollY } = window
  const places = Array.from(findKeyed(root), ([key, element]) => ({
    key,
    left: element.scrollLeft,
    top: element.scrollTop,
    hasFocus: element === document.activeElement,
  })).filter(({ left, top, hasFocus }) => left || top || hasFocus)
  return () => {
    const elements = findKeyed(root)
    for (const { key, left, top, hasFocus } of places) {
      elements.get(key)?.scrollTo(left, top)
      if (hasFocus) (elements.get(key) ?? elements.get('tiles'))?.focus({ preventScroll: true })
    }
    window.scrollTo(scrollX, scrollY)
  }
}

/** Draws the whole page from the payload, and again after every change. */
export const showReport = (root: HTMLElement, payload: BriefcasePayload): void => {
  let unmounts: (() => void)[] = []
  let shown: BriefcasePageState = {
    mode: payload.defaultThemeMode,
    filters: new Map(),
    scorecardStatusFilter: new Map(),
  }

  const change = (changes: Partial<BriefcasePageState>) => {
    shown = { ...shown, ...changes }
    renderAll(shown)
  }

  const renderAll = (state: BriefcasePageState, isPrinted = false) => {
    const restorePlace = notePlace(root)
    for (const unmount of unmounts) unmount()

    const page: Page = { ...state, isPrinted, change }
    const theme = applyThemeTokens(payload, state.mode)
    const mounts: Mount[] = []
    const tiles = payload.tiles.map((tile, index) =>
      renderTile({
        tile,
        page,
        theme,
        key: `tile ${index}`,
        isSource: payload.includeSlicers !== false && tile.crossFilterSource !== false,
        onMount: (mount) => mounts.push(mount),
      }),
    )
    const footer = renderFooter(payload)
    const surface = html(
      'div.bf-surface',
      renderHeader(payload, page),
      html('div.bf-divider'),
      renderControlsBar(payload, page),
      // On paper the footer stays with the last tiles: a page of its own would be waste.
      html(
        'main.bf-main',
        { tabindex: -1, 'data-key': 'tiles' },
        html('div.bf-grid', ...tiles, isPrinted && footer),
      ),
      !isPrinted && footer,
    )
    root.replaceChildren(...renderBackground(payload.background, state.mode), html('div.bf-shell', surface))
    unmounts = mounts.flatMap((mount) => mount() ?? [])
    restorePlace()
  }

  renderAll(shown)
  // Paper is white, and a page of dark ink has white margins.
  window.addEventListener('beforeprint', () => renderAll({ ...shown, mode: 'light' }, true))
  window.addEventListener('afterprint', () => renderAll(shown))
}
