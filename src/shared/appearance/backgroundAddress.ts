/** How records name the user's own background images: tessarel-bg://custom/<id>.jpg */
const SCHEME = 'tessarel-bg://custom/'

/** Where the back end serves these images. */
export const BACKGROUND_PATH = '/backgrounds/custom/'

/** Any other address stays as it is. An id may come from a project file: it must not lead to another path. */
export const toServedAddress = (address: string): string =>
  address.startsWith(SCHEME) ? BACKGROUND_PATH + encodeURIComponent(address.slice(SCHEME.length)) : address

export const getCustomBackgroundUrl = (assetId: string): string => `${SCHEME}${assetId}.jpg`
