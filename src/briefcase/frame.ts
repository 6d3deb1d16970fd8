/*
 * Builds the header and the footer of the page from the payload and the current page state.
 * Optional parts are passed on as false or undefined, which the element helper skips. The theme
 * button asks the page for a change of mode, while the print button calls the browser directly.
 */
import { APP_BRANDING } from '@/shared/app/branding'
import type { BriefcasePayload } from '@/shared/exports/briefcasePayload'
import { sanitizeLogoDataUrl } from '@/shared/exports/safeValues'
import { button, html } from './elements'
import type { Page } from './pageState'
import { otherMode } from './pageTheme'

export const renderHeader = (
  payload: BriefcasePayload,
  { mode, filters, isPrinted, change }: Page,
): HTMLElement => {
  const { title, subtitle, generatedAt, brandStamp, allowThemeToggle } = payload
  // On paper there are no chips.
  const chosen = isPrinted ? [...filters.values()] : []
  // The filters join the notes when printing, because the controls bar is marked as not for print
  // and a reader of the paper could not tell that figures are narrowed.
  const notes = [
    ...(payload.notes ?? []),
    ...chosen.map(({ field, value }) => `Filtered: ${field} = ${value}`),
  ]
  // Only the result of the sanitizer reaches the image source; without one there is no image.
  const logo = sanitizeLogoDataUrl(brandStamp?.logoDataUrl)
  const titleRow = html(
    'div.bf-title-row',
    html('h1.bf-title', title),
    generatedAt && html('span.bf-snapshot-pill', `Snapshot: ${generatedAt}`),
  )
  return html(
    'header.bf-header',
    html(
      'div.bf-header-left',
      logo && html('img.bf-brand-logo', { src: logo, alt: brandStamp?.name || 'Brand logo' }),
      html(
        'div',
        titleRow,
        subtitle && html('p.bf-subtitle', subtitle),
        notes.length > 0 && html('p.bf-subtitle', notes.join(' · ')),
      ),
    ),
    html(
      'div.bf-header-actions.bf-no-print',
      allowThemeToggle !== false &&
        button(
          'theme',
          { class: 'bf-btn', 'aria-label': 'Toggle Light and Dark theme' },
          () => change({ mode: otherMode(mode) }),
          mode === 'dark' ? 'Light Mode' : 'Dark Mode',
        ),
      button('print', { class: 'bf-btn bf-btn--primary' }, () => window.print(), 'Print'),
    ),
  )
}

/**
 * An empty footer note falls through to the brand name, then to the fixed text. The second line
 * also shows when there is no brand stamp.
 */
export const renderFooter = ({ brandStamp: stamp }: BriefcasePayload): HTMLElement =>
  html(
    'footer.bf-footer',
    html('span', stamp?.footerNote || stamp?.name || 'Offline Interactive Report · Zero Network Requests'),
    !stamp?.hideTessarelWatermark && html('span', `Generated offline by ${APP_BRANDING.productName}`),
  )
