import type { OAuthRequestRecord } from '@/settings/records'
import { logAction } from '../core/actionLog'
import { field } from '../core/fields'
import { outsideAddress } from '../core/outside'
import { publishCode, withdrawCodesTo } from '../core/publicCodes'
import { refuse, route } from '../core/route'
import { connectAssistant, READING_FORM, readAsAssistant, waitingRequest } from './assistantFacts'
import { newKey, sentKey } from './keyFacts'

export default [
  route('GET /api/mcp/connections', { right: 'owner' }, ({ store, origin }) => ({
    url: `${origin}/api/mcp`,
    items: store.mcpConnection.all().toSorted((one, other) => other.id - one.id),
  })),
  route('POST /api/mcp/personal-key', { right: 'owner' }, ({ store, at }) => {
    const { id } = connectAssistant(store, 'Claude Code', at)
    return { key: publishCode(store, 'mcpKey', id, newKey('kxm_')) }
  }),
  route('DELETE /api/mcp/connections/:id', { right: 'owner' }, ({ store, params, at }) => {
    const { id, label } = store.mcpConnection.get(Number(params.id)) ?? refuse(404, 'Підключення не знайдено')
    store.mcpConnection.remove(id)
    withdrawCodesTo(store, 'mcpKey', id)
    logAction(store, 'access', `Відключено ШІ-асистента ${label}`.trim(), at)
  }),

  route('GET /api/mcp', { right: 'public' }, ({ headers, openCode, now }) => {
    const opened = openCode('mcpKey', sentKey(headers))
    const connection = opened?.store.mcpConnection.get(opened.target)
    if (!opened || !connection) return refuse(401, 'Ключ невірний або доступ відключено')
    return readAsAssistant(opened.store, connection, now)
  }),

  // Only the owner consents: a connection reads the figures of every ФОП.
  route('GET /api/oauth/request/:req', { right: 'owner' }, ({ common, params, now, origin }): OAuthRequestRecord => {
    const { client_name } = waitingRequest(common, params.req ?? '', now)
    return { client_name, redirect_host: new URL(origin).host }
  }),
  route(
    'POST /api/oauth/approve',
    { right: 'owner', body: { req: field.text(), deny: field.flag().default(false) } },
    ({ store, common, user, body, now, at }) => {
      const { id, client_name } = waitingRequest(common, body.req, now)
      common.consentRequest.remove(id)
      if (!body.deny) connectAssistant(store, client_name, at)
      const said = body.deny ? 'У доступі відмовлено.' : 'Доступ надано: тепер асистент може читати дані.'
      return { redirect: outsideAddress(user.id, READING_FORM, said) }
    },
  ),
]
