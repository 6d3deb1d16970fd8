import { type ComponentProps, useState } from 'react'
import { cx } from '@/frontend/ui/cx'
import { BACKGROUND_SCRIM_PERCENT, BACKGROUND_TINT_PRESETS } from '@/shared/appearance/backgroundLayers'
import { resolveBackgroundImageUrl } from './backgroundImages'
import './glass.css'
import type { BackgroundResolution } from './resolveBackground'
import { useThemeStore } from './themeStore'

interface BackgroundSurfaceProps extends ComponentProps<'div'> {
  resolution: BackgroundResolution
}

/** A column on a picture. Every text in it needs one of the glass styles, or a ground of its own. */
export const BackgroundSurface = ({ resolution, className, children, ...rest }: BackgroundSurfaceProps) => {
  const mode = useThemeStore((state) => state.resolvedMode)
  const url = resolveBackgroundImageUrl(resolution)
  const [failedUrl, setFailedUrl] = useState<string | null>(null)
  if (failedUrl !== null && failedUrl !== url) setFailedUrl(null)
  const hasPhoto = url !== null && url !== failedUrl
  return (
    <div
      data-has-bg={hasPhoto}
      data-bg-intensity={resolution.intensity}
      data-bg-tint={resolution.tint ?? 'none'}
      className={cx('relative isolate flex flex-col overflow-clip', className)}
      {...rest}
    >
      {hasPhoto && <Photo url={url} mode={mode} resolution={resolution} onError={() => setFailedUrl(url)} />}
      {children}
    </div>
  )
}

interface PhotoProps {
  url: string
  mode: 'light' | 'dark'
  resolution: BackgroundResolution
  onError: () => void
}

const veil = 'absolute inset-0 transition-[opacity,background-color] duration-180'

const Photo = ({
  url,
  mode,
  resolution: { source, intensity, blur, opacity = 100, tint },
  onError,
}: PhotoProps) => {
  const tintPreset = tint && BACKGROUND_TINT_PRESETS[tint]
  return (
    // A layer of its own, so that scrolling above the picture doesn't redraw it.
    <div aria-hidden className="pointer-events-none absolute inset-0 -z-1 will-change-transform">
      <img
        src={url}
        alt=""
        decoding="async"
        draggable={false}
        onError={onError}
        style={{ opacity: opacity / 100 }}
        // Enlarged, the blurred picture keeps its soft edge out of sight.
        className={cx(
          'size-full object-cover transition-[opacity,filter,scale] duration-200',
          // The packaged pictures have their motifs low, where a wide window would cut them.
          source !== 'custom' && 'object-[center_75%]',
          blur && 'scale-104 blur-[8px]',
        )}
      />
      {tintPreset && (
        <div
          className={veil}
          style={{ backgroundColor: tintPreset.color, opacity: tintPreset.alpha[mode] }}
        />
      )}
      <div
        className={cx(veil, 'bg-surface')}
        style={{ opacity: BACKGROUND_SCRIM_PERCENT[mode][intensity] / 100 }}
      />
    </div>
  )
}
