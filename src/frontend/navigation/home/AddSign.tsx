import { Plus } from 'lucide-react'

/** Only a sign: the card around it takes the press. */
export const AddSign = () => (
  <span className="pointer-events-none grid size-7 place-items-center text-muted">
    <Plus />
  </span>
)
