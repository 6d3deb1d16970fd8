/*
 * Binds a checkbox to the isConfirmed flag of the change, so the consent lives with the change and
 * not in this component; the caller supplies the wording.
 */
import { ShieldAlert } from 'lucide-react'
import { Checkbox } from '@/frontend/ui/Checkbox'
import type { SchemaChange } from './useSchemaChange'

interface ProductionConsentProps {
  change: SchemaChange
  children: string
}

/** Asked for where a mistake would hurt most. */
export const ProductionConsent = ({ change, children }: ProductionConsentProps) => (
  <Checkbox checked={change.isConfirmed} onChange={change.setConfirmed}>
    <span className="flex items-center gap-1.5 font-medium">
      <ShieldAlert className="text-rose-fg" />
      {children}
    </span>
  </Checkbox>
)
