import { useSupportMessages } from './support/supportData'
import { useOutgoing } from './support/useOutgoing'

/** The chat with support for a face that draws it itself: what the server lists, and what is still on its way. */
export function useSupportConversation() {
  const { data, error, mutate } = useSupportMessages(true)
  const listed = data?.messages
  return { listed, error, retryRead: mutate, ...useOutgoing(listed) }
}
