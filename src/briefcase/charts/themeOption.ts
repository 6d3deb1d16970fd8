/*
 * Recolours a copied chart option in place for the mode of the page. Axes, legend, titles, tooltip
 * and zoom are handled first, then each series gets its labels and rims. Colours are looked up by
 * token name through the theme, while the colours of the marks themselves stay. Existing style
 * objects are mostly spread first, so that sizes and other settings survive and only the colours
 * are replaced.
 */
import type { PageTheme } from '@/briefcase/pageTheme'
import { getContrastingTextColor } from '@/shared/appearance/contrast'
import { THEME_TOKENS } from '@/shared/appearance/themeTokens'
import { switchedOffColor } from '@/shared/insights/engine/chart/switchedOffColor'
import { categoryAxesOf, type ExportedOption, type Series } from './exportedOption'

/**
 * A label inside a mark must contrast with the mark's own colour, or with the card where the
 * series has none; one outside contrasts with the card. The text border takes the colour behind
 * the text.
 */
const themeSeries = (series: Series, { color }: PageTheme): void => {
  const ground = color('workspaceBg')
  const isInside = series.label?.position === 'inside'
  const inside = series.itemStyle?.color ?? ground
  series.label = {
    ...series.label,
    color: isInside ? getContrastingTextColor(inside) : color('textSecondary'),
    textBorderColor: isInside ? inside : ground,
  }
  if (series.type === 'pie') {
    series.labelLine = { ...series.labelLine, lineStyle: { color: color('borderHairline') } }
    series.emptyCircleStyle = { color: color('workspaceSubtle') }
  }
  // Slices and the points of a line are set off by a rim in the colour of the card.
  const rimmed = series.type === 'scatter' ? series.emphasis?.itemStyle : series.itemStyle
  // Only a rim that is already there is recoloured, so none is added. Scatter points have theirs
  // in the emphasis style.
  if (rimmed?.borderColor) rimmed.borderColor = ground
}

/** Gives everything around a chart's marks the colours of the page's mode instead of the window's. */
export const themeOption = (option: ExportedOption, theme: PageTheme): void => {
  const { color } = theme
  const primary = { color: color('textPrimary') }
  const secondary = { color: color('textSecondary') }
  const hairline = color('borderHairline')
  const subtle = color('borderSubtle')
  const { title, legend } = option

  option.backgroundColor = 'transparent'
  // An exported palette wins; the page's series colours only fill in for a missing one.
  option.color ??= THEME_TOKENS.filter((token) => token.startsWith('chartSeries')).map(color)
  option.textStyle = { ...option.textStyle, ...primary }
  option.tooltip = {
    ...option.tooltip,
    backgroundColor: color('workspaceBg'),
    borderColor: hairline,
    textStyle: { ...primary, fontSize: 12 },
  }
  for (const one of title) {
    one.textStyle = { ...one.textStyle, ...(one.total ? primary : secondary) }
    one.subtextStyle = { ...one.subtextStyle, ...secondary }
  }
  if (legend) {
    option.legend = {
      ...legend,
      textStyle: { ...legend.textStyle, ...secondary },
      pageTextStyle: secondary,
      pageIconColor: color('primaryAccent'),
      pageIconInactiveColor: hairline,
      inactiveColor: switchedOffColor({
        workspaceBg: color('workspaceBg'),
        textMuted: color('textMuted'),
      }),
    }
  }
  // The second category axis holds the parents of a hierarchy. Its labels get the stronger text
  // colour, compared by identity in the loop below.
  const [, parentAxis] = categoryAxesOf(option)
  for (const axis of [...option.xAxis, ...option.yAxis]) {
    axis.axisLabel = { ...axis.axisLabel, ...(axis === parentAxis ? primary : secondary) }
    axis.nameTextStyle = { ...axis.nameTextStyle, ...secondary }
    // The axis line's style is replaced whole, whereas the split line keeps its other settings,
    // such as a dash pattern, and changes only its colour.
    axis.axisLine = { ...axis.axisLine, lineStyle: { color: hairline } }
    axis.splitLine = { ...axis.splitLine, lineStyle: { ...axis.splitLine?.lineStyle, color: subtle } }
  }
  for (const zoom of option.dataZoom ?? []) {
    zoom.borderColor = subtle
    zoom.textStyle = { ...secondary, fontSize: 10 }
    zoom.dataBackground = { lineStyle: { color: hairline }, areaStyle: { color: subtle, opacity: 1 } }
  }
  for (const series of option.series) themeSeries(series, theme)
}
