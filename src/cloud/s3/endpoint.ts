import { appConstants } from '@/core/constants'

export const storageEndpoint = () => new URL(appConstants.S3_URI, location.origin).href.replace(/\/$/, '')
