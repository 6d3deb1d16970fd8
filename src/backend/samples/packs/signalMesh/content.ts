export { seedSignalMeshDatabase as seedDatabase } from './database'
export { insights } from './insights'
export { queries } from './queries'
