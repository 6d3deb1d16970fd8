import { Unplug } from 'lucide-react'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { APP_BRANDING } from '@/shared/app/branding'

/** Only a browser that was let in by its address outlives the program. */
export const BackEndLost = () => (
  <div role="alert" className="h-full bg-surface">
    <EmptyState icon={Unplug} title={`${APP_BRANDING.productName} has ended`}>
      Start it again and open the address that it prints.
    </EmptyState>
  </div>
)
