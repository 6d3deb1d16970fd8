/*
 * Offers the colour and number format settings of key figures, with one main colour for a single
 * figure and a palette with swatches for several.
 */
import {
  ColorBlock,
  ColorItemSwatchList,
  MainColorRow,
  PaletteDropdown,
} from '@/frontend/insights/style/ColorSettings'
import { NumberFormatRow } from '@/frontend/insights/style/EncodingRows'
import type { StyleProps } from '@/frontend/insights/visuals/visual'

export const KpiStyle = (props: StyleProps) => {
  // An empty shelf counts as single too, so it gets the one colour row.
  const isSingle = props.settings.encoding.y.length <= 1
  return (
    <>
      <ColorBlock {...props} isSingle={isSingle}>
        {isSingle ? (
          <MainColorRow {...props} label="Accent & Sparkline" />
        ) : (
          <>
            <PaletteDropdown {...props} />
            <ColorItemSwatchList {...props} title="Card Accents" usePrimaryForFirst />
          </>
        )}
      </ColorBlock>
      <NumberFormatRow {...props} />
    </>
  )
}
