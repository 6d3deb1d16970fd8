import { useState } from 'react'
import { BrandMark } from '@/frontend/appearance/BrandMark'
import { APP_BRANDING } from '@/shared/app/branding'
import { getTimeOfDayGreeting } from './greeting'

const { productName, description, editionLabel, version } = APP_BRANDING

/** The home view: what the window shows while no connection is open. */
export const FirstLaunchView = () => {
  const [greeting] = useState(() => getTimeOfDayGreeting(new Date()))
  return (
    <div className="home-glow grid h-full grid-rows-[1fr_auto]">
      <div className="grid place-content-center justify-items-center gap-7 px-10 pb-10 text-center">
        <BrandMark size={112} />
        <div className="grid gap-3">
          <h1 className="font-[650] text-2xl tracking-[-0.022em]">{greeting}</h1>
          <p className="max-w-130 text-balance text-lg text-secondary">{description}</p>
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
