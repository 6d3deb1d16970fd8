/** Libraries must put this nonce on their style sheets, or the page's content policy refuses them. */
export const readStyleNonce = (): string =>
  document.querySelector<HTMLMetaElement>('meta[property="csp-nonce"]')?.nonce ?? ''
