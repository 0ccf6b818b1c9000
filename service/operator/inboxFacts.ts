import { isBotReply } from '@/assistant/supportMessage'
import type { SupportClientRecord, SupportDraft, SupportTemplate } from '@/operator/supportThread'
import { bestFeature } from '../assistant/featureSearch'
import { isTelegramConnected } from '../automations/alerts'
import { tryAi } from '../core/ai'
import { on } from '../core/events'
import { accountOf, commonBeside, type Store } from '../core/facts'

/** Support's own side of a thread: the client never gets any of it. */
interface SupportDeskFacts {
  id: 'current'
  tags: string[]
  /** The newest message that support has read. */
  read_id: number
  /** It has the id of the message that it answers. */
  draft: SupportDraft | null
}

declare module '../core/facts' {
  interface Facts {
    supportDesk: SupportDeskFacts
  }
  interface CommonFacts {
    /** Somebody who writes to the support bot without an account. The messages are in a store under this id. */
    supportGuest: { id: number; name: string; handle: string; owner_user_id: number }
    supportTemplate: SupportTemplate
  }
}

export const deskOf = (store: Store): SupportDeskFacts =>
  store.supportDesk.get('current') ?? { id: 'current', tags: [], read_id: 0, draft: null }
export const changeDesk = (store: Store, change: Partial<SupportDeskFacts>) =>
  store.supportDesk.put({ ...deskOf(store), ...change })

/** Nothing where the store is neither an account's nor a guest's. */
export function clientOf(store: Store): SupportClientRecord | undefined {
  const { account, supportGuest } = commonBeside(store)
  const guest = supportGuest.get(accountOf(store))
  const owner = account.get(guest ? guest.owner_user_id : accountOf(store))
  const name = guest?.name ?? owner?.full_name ?? ''
  if (!guest && !owner) return undefined
  return {
    email: owner?.email ?? guest?.handle ?? '',
    full_name: name,
    name,
    phone: owner?.phone ?? '',
    anon: Boolean(guest),
    owner_user_id: guest?.owner_user_id ?? 0,
    tags: deskOf(store).tags,
    telegram_linked: Boolean(guest) || isTelegramConnected(store),
    is_superadmin: owner?.is_superadmin ?? false,
  }
}

function draftFor(store: Store, question: string): string {
  const [name] = (clientOf(store)?.name ?? '').split(' ')
  const quoted = question.length > 80 ? `${question.slice(0, 80)}…` : question
  return `${name ? `${name}, добрий` : 'Добрий'} день! Дякуємо, що написали: «${quoted}»\nУже розбираємось. Підкажіть, будь ласка, коли ви це помітили і якого магазину чи замовлення це стосується.`
}

/** A question that the help cannot answer leaves a draft; a person's reply ends it. */
export const keepDraft = on('support.message', ({ store, message: { id, direction, text }, at }) => {
  if (direction === 'out') {
    if (!isBotReply(text) && deskOf(store).draft) changeDesk(store, { draft: null })
    return
  }
  if (!text || bestFeature(text)) return
  const draft = tryAi(store, { feature: 'chat_suggest', prompt: text }, at, () => draftFor(store, text))
  if (draft) changeDesk(store, { draft: { id, text: draft, created_at: at } })
})
