import { useState } from 'react'
import { BrandMark } from '@/frontend/appearance/BrandMark'
import { APP_BRANDING } from '@/shared/app/branding'
import { getTimeOfDayGreeting } from './greeting'
import { TilePlain } from './TilePlain'

const { productName, tagline, editionLabel, version } = APP_BRANDING

/** The home view: what the window shows while no connection is open. */
export const FirstLaunchView = () => {
  const [greeting] = useState(() => getTimeOfDayGreeting(new Date()))
  return (
    <div className="home-glow grid h-full grid-rows-[minmax(0,1fr)_auto]">
      <div className="@container relative overflow-hidden px-11 py-9">
        <div className="home-scene absolute top-[52%] left-[64%] -translate-1/2">
          <TilePlain className="home-plain transition-[opacity,translate] duration-700 starting:translate-y-6 starting:opacity-0" />
          <span className="home-shadow transition-opacity duration-700 motion-safe:delay-200 starting:opacity-0" />
          <span className="home-mark transition-[opacity,translate] duration-700 motion-safe:delay-200 starting:-translate-y-3/4 starting:opacity-0">
            <BrandMark />
          </span>
        </div>
        <div className="relative">
          <h1 className="font-[650] text-2xl tracking-[-0.022em]">{greeting}</h1>
          <p className="mt-1 text-lg text-secondary">{tagline}</p>
          <p className="mt-4 text-balance text-muted">
            This early version is the window and its menu. Connections come next.
          </p>
        </div>
      </div>
      <footer className="flex h-7.5 items-center justify-between border-line border-t px-4 text-muted text-xs">
        <span>{editionLabel}</span>
        <span>
          {productName} · v{version}
        </span>
      </footer>
    </div>
  )
}
