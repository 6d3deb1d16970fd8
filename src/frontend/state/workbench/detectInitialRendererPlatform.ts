/** Until the back end tells, from what the browser says of itself. */
export const detectInitialRendererPlatform = (
  { platform, userAgent }: Partial<Pick<Navigator, 'platform' | 'userAgent'>> = globalThis.navigator ?? {},
): string => {
  const told = `${platform ?? ''} ${userAgent ?? ''}`.toLowerCase()
  if (told.includes('win')) return 'win32'
  if (told.includes('mac')) return 'darwin'
  return told.includes('linux') ? 'linux' : 'darwin'
}
