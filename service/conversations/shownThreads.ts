import { hasRight } from '@/core/access'
import type { RouteCall } from '../core/route'
import { newestFirst } from './chatFacts'

/** Badges ask for everybody: a member without the section simply has none. */
export const shownThreads = ({ store, user, isShopShown }: RouteCall) =>
  hasRight(user, 'chats') ? newestFirst(store.chatThread.all().filter(({ shop_id }) => isShopShown(shop_id))) : []
export const unreadThreads = (call: RouteCall) => shownThreads(call).filter(({ unread_count }) => unread_count > 0)
