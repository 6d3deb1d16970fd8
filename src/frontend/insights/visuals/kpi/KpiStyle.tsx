import {
  ColorBlock,
  ColorItemSwatchList,
  MainColorRow,
  PaletteDropdown,
} from '@/frontend/insights/style/ColorSettings'
import { NumberFormatRow } from '@/frontend/insights/style/EncodingRows'
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import { MAX_KPI_CARDS } from '@/shared/insights/engine/kpi/buildKpiData'

export const KpiStyle = (props: StyleProps) => {
  const { y } = props.settings.encoding
  const { kpiLabels = y.slice(0, MAX_KPI_CARDS).map(({ alias, field }) => alias?.trim() || field) } =
    props.report
  const isSingle = y.length <= 1
  return (
    <>
      <ColorBlock {...props} isSingle={isSingle}>
        {isSingle ? (
          <MainColorRow {...props} label="Accent & Sparkline" />
        ) : (
          <>
            <PaletteDropdown {...props} />
            <ColorItemSwatchList {...props} title="Card Accents" items={kpiLabels} usePrimaryForFirst />
          </>
        )}
      </ColorBlock>
      <NumberFormatRow {...props} />
    </>
  )
}
