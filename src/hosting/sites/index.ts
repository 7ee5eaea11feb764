export * from './hostingConstants'
export { openFileManager, useFmStore } from './fileManager'
export { useServerStore } from './serverStore'
export { useSitesStore } from './sitesStore'
