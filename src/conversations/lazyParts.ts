import { loadable } from '@/core/loading/loadable'

/** What other features put into chats and calls. */

export const newOrderDialog = loadable(() => import('./NewOrderDialog'))

export const customerCardDialog = loadable(() => import('@/crm/CustomerCardDialog'))
export const setupHints = loadable(() => import('@/assistant/SetupHints'))
