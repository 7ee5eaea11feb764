export { useBackupStore } from './backupStore'
