import { showNotification } from '@/uikit/feedback/notifications'

export const tellSuccess = (message: string) => showNotification({ type: 'success', message })
