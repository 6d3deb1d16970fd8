/** The meaning a colour carries: sky informs, mint is well, amber warns, rose is wrong; warm only stands out. */
export type Tone = 'neutral' | 'sky' | 'mint' | 'amber' | 'rose' | 'warm'

export const toneLook: Record<Tone, string> = {
  neutral: 'bg-pick text-secondary',
  sky: 'bg-sky text-sky-fg',
  mint: 'bg-mint text-mint-fg',
  amber: 'bg-amber text-amber-fg',
  rose: 'bg-rose text-rose-fg',
  warm: 'bg-warm-soft text-accent',
}
