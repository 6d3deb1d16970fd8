import { emptyNote, html } from '@/briefcase/elements'
import { formatExportCount } from '@/shared/counts'
import { sanitizeRasterDataUrl } from '@/shared/exports/safeValues'
import type { TileView } from './tileView'

const SHOWN_ROWS = 8

export const renderGeoStaticTile = ({
  tile: { geoStatic, title },
  page: { mode },
}: TileView): HTMLElement => {
  const light = sanitizeRasterDataUrl(geoStatic?.imageDataUrl)
  const src = (mode === 'dark' && sanitizeRasterDataUrl(geoStatic?.darkImageDataUrl)) || light
  if (!geoStatic || !src) return emptyNote('Map snapshot unavailable.')
  const { alt, caption, summaryRows = [], placeCount = summaryRows.length } = geoStatic
  const rows = summaryRows
    .slice(0, SHOWN_ROWS)
    .map(({ region, valueFormatted }) => html('tr', html('td', region), html('td', valueFormatted)))
  return html(
    'div.bf-geo',
    html(
      'figure',
      html('div.bf-geo-picture', html('img', { src, decoding: 'sync', alt: alt || title || 'Map visual' })),
      caption && html('figcaption', caption),
    ),
    rows.length > 0 &&
      html(
        'div.bf-pivot',
        html(
          'table',
          placeCount > rows.length &&
            html('caption', `${rows.length} of ${formatExportCount(placeCount)} places`),
          html('tbody', ...rows),
        ),
      ),
  )
}
