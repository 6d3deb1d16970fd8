/** What every browser of the program starts with: quiet, local, and with a profile of its own. */
export const browserFlags = (profileFolder: string, headless: boolean): string[] => {
  return [
    `--user-data-dir=${profileFolder}`,
    '--no-first-run',
    '--no-default-browser-check',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    '--disable-search-engine-choice-screen',
    '--hide-crash-restore-bubble',
    // What a browser starts beside its window for an address bar and for the next site, and no window of ours has.
    '--disable-features=WebUIOmniboxPopup,WebUIOmniboxAimPopup,SpareRendererForSitePerProcess',
    // The profile holds no password; without these two the browser may ask for the system's keychain.
    '--password-store=basic',
    '--use-mock-keychain',
    // Without a display the browser assumes a screen smaller than the window.
    ...(headless ? ['--headless=new', '--screen-info={1920x1080}'] : []),
    // The sandbox refuses to run as root; the second flag keeps the browser from warning about that.
    ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
  ]
}
