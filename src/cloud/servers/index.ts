export { useVpsAvailability } from './useVpsAvailability'
export { useVpsConfigurationGroupType } from './useVpsConfigurationGroupType'
