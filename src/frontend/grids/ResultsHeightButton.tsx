/*
 * Draws a toggle that keeps no state of its own: `maximized` comes in as a prop, and the icon,
 * title and text name what a click will do, so true shows "Restore Split".
 */
import { Maximize2, Minimize2 } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'

interface ResultsHeightButtonProps {
  maximized: boolean
  onToggle: () => void
}

/** Gives the results the whole view, or the query its share back. */
export const ResultsHeightButton = ({ maximized, onToggle }: ResultsHeightButtonProps) => (
  <Button
    size="small"
    variant="quiet"
    icon={maximized ? Minimize2 : Maximize2}
    title={maximized ? 'Restore split editor & results view' : 'Expand results to 100% height'}
    aria-label={maximized ? 'Restore split view' : 'Expand results to 100% height'}
    iconWhen="narrow"
    onClick={onToggle}
  >
    {maximized ? 'Restore Split' : 'Full Height'}
  </Button>
)
