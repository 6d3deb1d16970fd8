/*
 * Puts a question between the map's street tile switch and the store flag behind it. The hook
 * returns the switch for the map and a dialog node that the caller has to render, which is `false`
 * while nothing is asked. Whether tiles are on is shared through the insights store; whether the
 * dialog is open belongs to each use of the hook.
 */
import { ShieldCheck, Wifi } from 'lucide-react'
import { useState } from 'react'
import { Callout } from '@/frontend/ui/Callout'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { useInsightsStore } from './insightsStore'
import type { StreetBasemapSwitch } from './visuals/visual'

const StreetConsent = ({ onEnable, onClose }: { onEnable: () => void; onClose: () => void }) => (
  <Dialog
    icon={Wifi}
    tone="amber"
    title="Enable Online Street Tiles?"
    cancel="Stay Offline"
    submit={{ label: 'Enable Street Tiles', run: onEnable }}
    onClose={onClose}
  >
    <div className="grid gap-3">
      <p className="text-secondary">
        Turning on <strong className="font-semibold text-strong">Street Tiles (Online)</strong> loads public
        vector map tiles for the visible map area from{' '}
        <strong className="font-semibold text-strong">OpenFreeMap</strong> (OpenStreetMap data).
      </p>
      <Callout kind="success" icon={ShieldCheck} title="Zero database rows leave your device.">
        All queries, coordinates, pins, and tooltips are rendered 100% locally in memory.
      </Callout>
    </div>
  </Dialog>
)

/** The map's switch for street tiles, and the dialog that asks the user before anything is fetched. */
export const useStreetBasemap = () => {
  const isEnabled = useInsightsStore((state) => state.streetBasemapEnabled)
  const setEnabled = useInsightsStore((state) => state.setStreetBasemapEnabled)
  const [streetConfirmOpen, setStreetConfirmOpen] = useState(false)
  const streetBasemap: StreetBasemapSwitch = {
    isEnabled,
    // Turning on only opens the dialog, and not even that when tiles are on already, since
    // `!isEnabled` is then false. Turning off asks nothing and takes effect at once.
    onRequest: (isWanted) => (isWanted ? setStreetConfirmOpen(!isEnabled) : setEnabled(false)),
  }
  const enable = () => {
    setStreetConfirmOpen(false)
    setEnabled(true)
  }
  return {
    streetBasemap,
    streetConsent: streetConfirmOpen && (
      <StreetConsent onEnable={enable} onClose={() => setStreetConfirmOpen(false)} />
    ),
  }
}
