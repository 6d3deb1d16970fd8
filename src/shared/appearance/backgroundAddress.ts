/** How records name the user's own background images: tessarel-bg://custom/<id>.jpg */
const SCHEME = 'tessarel-bg://custom/'

/** Where the page finds them. */
export const BACKGROUND_PATH = '/backgrounds/custom/'

/** Any other address stays as it is. */
export const toServedAddress = (address: string): string =>
  address.startsWith(SCHEME) ? BACKGROUND_PATH + address.slice(SCHEME.length) : address
