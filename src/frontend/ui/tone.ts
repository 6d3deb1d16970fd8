/**
 * What a colour means: sky informs, mint is good, amber warns, rose is wrong; the last two just stand out.
 */
export type Tone = 'neutral' | 'sky' | 'mint' | 'amber' | 'rose' | 'accent' | 'warm'

export const toneLook: Record<Tone, string> = {
  neutral: 'bg-pick text-secondary',
  sky: 'bg-sky text-sky-fg',
  mint: 'bg-mint text-mint-fg',
  amber: 'bg-amber text-amber-fg',
  rose: 'bg-rose text-rose-fg',
  accent: 'bg-pick text-accent',
  warm: 'bg-warm-soft text-on-warm',
}
