import { Check, Copy } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import { copyLabelled } from './copyLabelled'
import { useJustCopied } from './useJustCopied'

interface CopyButtonProps {
  text: string
  label: string
  /** How the message names the text. */
  what: string
  size?: 'normal' | 'small'
  disabled?: boolean
}

/** Shows for a moment that the text is on the clipboard, once it is. */
export const CopyButton = ({ text, label, what, size, disabled }: CopyButtonProps) => {
  const [copied, markCopied] = useJustCopied()
  const copy = async () => {
    if (text && (await copyLabelled(text, what))) markCopied()
  }
  return (
    <Button size={size} disabled={disabled} icon={copied ? Check : Copy} onClick={() => void copy()}>
      <span className="grid text-left *:[grid-area:1/1]">
        <span className={copied ? 'invisible' : ''}>{label}</span>
        {copied && <span>Copied</span>}
      </span>
    </Button>
  )
}
