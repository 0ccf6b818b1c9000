import { lastIdOf, SUPPORT_FILE_MB, type SupportUnread } from '@/assistant/supportMessage'
import { hasRight } from '@/core/access'
import { field } from '../core/fields'
import { fileAnswer } from '../core/files'
import { playedAnswer, playsIn } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import type { UploadedFile } from '../core/uploads'
import { addSupportMessage, supportMessagesOf, supportRecord } from './supportFacts'

const LONGEST_TEXT = 10_000

const threadOf = ({ storeOf, user }: RouteCall) => storeOf(user.id)

function writeToSupport(call: RouteCall, text: string, upload?: UploadedFile) {
  const { user, at } = call
  if (playsIn('refused', text, upload?.name)) refuse(503, 'Підтримка зараз не приймає повідомлень')
  const actor = user.is_sub ? { name: user.full_name || user.email } : null
  const { id } = addSupportMessage(threadOf(call), { direction: 'in', text, actor, upload }, at)
  return playedAnswer({ ok: true, id }, text, upload?.name)
}

export default [
  route('GET /api/support/unread', { right: 'member' }, (call): SupportUnread => {
    const replies = threadOf(call).supportMessage.where('direction', 'out')
    return { unread: replies.filter(({ read_at }) => !read_at).length, last_out_id: lastIdOf(replies) || null }
  }),

  route('GET /api/support/messages', { right: 'member' }, (call) => {
    const store = threadOf(call)
    // An operator who looks in reads nothing in the client's name.
    if (!call.session.acting_operator)
      for (const reply of store.supportMessage.where('direction', 'out'))
        if (!reply.read_at) store.supportMessage.put({ ...reply, read_at: call.at })
    return { messages: supportMessagesOf(store).map(supportRecord) }
  }),

  route('POST /api/support/send', { right: 'member', body: { text: field.filled(LONGEST_TEXT) } }, (call) =>
    writeToSupport(call, call.body.text),
  ),

  route(
    'POST /api/support/upload',
    { right: 'member', maxMb: SUPPORT_FILE_MB + 1, body: { text: field.text(LONGEST_TEXT).default('') } },
    // A form turns every line break into two characters.
    (call) => writeToSupport(call, call.body.text.replaceAll('\r\n', '\n'), call.upload.needFile('file')),
  ),

  route('GET /api/support/attachment/:id', { right: 'member' }, ({ params, common, user, storeOf }) => {
    const entry = common.supportIndex.get(Number(params.id))
    const mayRead = entry && (entry.account === user.id || hasRight(user, 'operator'))
    const id = mayRead && storeOf(entry.account).supportMessage.get(entry.id)?.file
    return fileAnswer((id && common.file.get(id)) || refuse(404, 'Файл не знайдено'))
  }),
]
