import { SUPPORT_FILE_MB, type SupportMessageRecord } from '@/assistant/supportMessage'
import { tryAi } from '../core/ai'
import { later } from '../core/days'
import type { Due } from '../core/due'
import { emit } from '../core/events'
import { accountOf, commonBeside, emptyStore, type Store, storeBeside } from '../core/facts'
import { saveFile } from '../core/files'
import type { Seed } from '../core/seed'
import type { UploadedFile } from '../core/uploads'
import { bestFeature, featureText } from './featureSearch'

/** Everybody has a thread of one's own, in a store under one's own id: a member's is not the owner's. */
interface SupportMessageFacts extends SupportMessageRecord {
  /** The id of the stored file. */
  file: string | null
}

declare module '../core/facts' {
  interface Facts {
    supportMessage: SupportMessageFacts
    /** The message that support's AI is about to answer. */
    supportTurn: { id: 'next'; text: string; due_at: string }
  }
  interface CommonFacts {
    /** Gives messages their ids, which are unique over all accounts, and tells whose each is. */
    supportIndex: { id: number; account: number }
  }
}
declare module '../core/events' {
  interface Events {
    'support.message': { message: SupportMessageFacts }
  }
}

const AI_TAKES_MS = 3_000

/** Oldest first. */
export const supportMessagesOf = (store: Store) =>
  store.supportMessage.all().toSorted((one, other) => one.id - other.id)
export const supportRecord = ({ file: _, ...record }: SupportMessageFacts): SupportMessageRecord => record

interface Said extends Pick<SupportMessageRecord, 'direction' | 'text' | 'actor'> {
  upload?: UploadedFile
}

/** The one way into a thread, for the client and for support. */
export function addSupportMessage(store: Store, { upload, ...said }: Said, at: string): SupportMessageFacts {
  const index = commonBeside(store).supportIndex
  const { id } = index.put({ id: index.nextId(), account: accountOf(store) })
  const file = upload && saveFile(store, upload, { accept: ['any'], maxMb: SUPPORT_FILE_MB, readers: 'member' }, at)
  const isPhoto = file?.kind === 'image' && !file.type.includes('svg')
  const attachment = file ? { kind: isPhoto ? 'photo' : 'document', name: file.name } : null
  const message = store.supportMessage.put({
    id,
    ...said,
    attachment,
    file: file?.id ?? null,
    created_at: at,
    read_at: null,
  })
  if (said.direction === 'out') store.supportTurn.remove('next')
  else store.supportTurn.put({ id: 'next', text: said.text, due_at: later(at, AI_TAKES_MS) })
  emit(store, 'support.message', { message }, at)
  return message
}

/** An id that is given again must not bring somebody else's thread with it. */
export function removeMemberThread(store: Store, member: number) {
  const { supportIndex } = commonBeside(store)
  for (const { id } of supportIndex.where('account', member)) supportIndex.remove(id)
  emptyStore(storeBeside(store, member))
}

function aiReplyTo(text: string): string {
  const feature = bestFeature(text)
  if (feature) return `${featureText(feature)}\n\nЯкщо це не те, наша команда відповість вам тут.`
  return 'Дякуємо, повідомлення отримали. Передаю його нашій команді — відповідь прийде в цей чат.'
}

export const answerByAi: Due = ({ store, common, at }) => {
  for (const { id } of common.account.where('owner', accountOf(store))) {
    const thread = storeBeside(store, id)
    const turn = thread.supportTurn.get('next')
    if (!turn || turn.due_at > at) continue
    thread.supportTurn.remove('next')
    const reply = tryAi(store, { feature: 'support_bot', prompt: turn.text }, at, () => aiReplyTo(turn.text))
    if (reply) addSupportMessage(thread, { direction: 'out', text: `🤖 ${reply}` }, turn.due_at)
  }
}

export const supportSeed: Seed = {
  name: 'support',
  version: 2,
  accounts: ['owner', 'demo'],
  run: ({ store, ago }) => {
    const text = 'Вітаємо в Kordyx! Якщо щось незрозуміло, напишіть нам сюди.'
    addSupportMessage(store, { direction: 'out', text }, ago(0.9))
  },
}
