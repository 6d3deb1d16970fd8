export { seedSaasDatabase as seedDatabase } from './database'
export { insights } from './insights'
export { queries } from './queries'
export { workbook } from './workbook'
