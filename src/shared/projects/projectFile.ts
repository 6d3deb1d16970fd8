import { APP_BRANDING } from '@/shared/app/branding'

export const PROJECT_FILE_EXTENSION = '.omproj'

const MAX_FILE_NAME_LENGTH = 80

/** The file name that a project of this name is offered. */
export const sanitizeProjectFileName = (name: string): string => {
  const stem = name
    .trim()
    .replace(/\.omproj$/i, '')
    .replace(/[<>:"/\\|?*\p{Cc}\s-]+/gu, '-')
    .slice(0, MAX_FILE_NAME_LENGTH)
    .replace(/^-|[-.]+$/g, '')
  return (stem || `${APP_BRANDING.productName}-Project`) + PROJECT_FILE_EXTENSION
}
