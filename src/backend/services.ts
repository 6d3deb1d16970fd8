import { BackgroundStore } from './appearance/backgroundStore'

/** One instance each, for the life of the program. They touch no file before they are asked. */
export const backgroundStore = new BackgroundStore()
