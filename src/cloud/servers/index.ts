export { vpsRefusals } from './refusals'
export { useVpsAvailability } from './useVpsAvailability'
export { useVpsConfigurationGroupType } from './useVpsConfigurationGroupType'
