export const PROJECT_FILE_EXTENSION = '.omproj'
