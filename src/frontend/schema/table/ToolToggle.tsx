/*
 * Button that opens and closes the panel of a tool. It holds no state: the parent gets the wanted
 * state, the opposite of open, and passes it back.
 */
import { Plus, X } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'

interface ToolToggleProps {
  open: boolean
  onToggle: (open: boolean) => void
  /** What the panel does, such as "Add Column". */
  children: string
}

export const ToolToggle = ({ open, onToggle, children }: ToolToggleProps) => (
  <Button
    icon={open ? X : Plus}
    aria-expanded={open}
    variant={open ? 'active' : 'standard'}
    onClick={() => onToggle(!open)}
  >
    {open ? `Close ${children}` : children}
  </Button>
)
