import { useSize } from '@/frontend/ui/useSize'

/** How much of itself a visual shows: `full` everywhere but in a tile, where its width decides. */
export type SizeTier = 'full' | 'wide' | 'medium' | 'small'

/** Changes of size by so few pixels redraw nothing. */
const SLACK_PX = 2

interface TierLimits {
  /** The least width of the tier. */
  medium: number
  wide: number
}

/** `ref` belongs on an outer box that stays while the views in it change. */
export const useSizeTier = (isTile: boolean | undefined, { medium, wide }: TierLimits) => {
  const box = useSize(SLACK_PX)
  const inTile = box.width === 0 || box.width >= wide ? 'wide' : box.width >= medium ? 'medium' : 'small'
  const tier: SizeTier = isTile ? inTile : 'full'
  return { ...box, tier }
}
