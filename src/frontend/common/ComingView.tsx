import { EmptyState } from '@/frontend/ui/EmptyState'
import type { Icon } from '@/frontend/ui/icon'

interface ComingViewProps {
  icon: Icon
  /** The name of what will be here. */
  title: string
}

/** Stands for a view that this version doesn't have. */
export const ComingView = ({ icon, title }: ComingViewProps) => (
  <EmptyState icon={icon} title={title}>
    Coming with the next version.
  </EmptyState>
)
