/*
 * Shows the reaction to a message and whose it is: "out" means ours, any other value the
 * customer's, and without an emoji nothing is drawn.
 */
import { pickLang } from '@/core/lang'
import type { ChatReaction } from './chat'
import './instagram.css'

export function ReactionLine({ reaction, isOwn }: { reaction: ChatReaction | null | undefined; isOwn: boolean }) {
  if (!reaction?.emoji) return null
  const whose =
    reaction.by === 'out' ? pickLang('Ваша реакція', 'Your reaction') : pickLang('Реакція клієнта', 'Customer reaction')
  return (
    <div className="ig-reaction" data-own={isOwn || undefined}>
      {whose}: {reaction.emoji}
    </div>
  )
}
