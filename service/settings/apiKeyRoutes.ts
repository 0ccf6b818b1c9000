import { API_KEY_PREFIX } from '@/settings/records'
import { logAction } from '../core/actionLog'
import { emit } from '../core/events'
import { field } from '../core/fields'
import { publishCode, withdrawCodesTo } from '../core/publicCodes'
import { refuse, route } from '../core/route'
import { newKey } from './keyFacts'

export default [
  route('GET /api/api-keys', { right: 'owner' }, ({ store, origin }) => ({
    items: store.apiKey.all().toSorted((one, other) => other.id - one.id),
    base_url: `${origin}/api/v1`,
  })),
  route(
    'POST /api/api-keys',
    {
      right: 'owner',
      body: { name: field.filled(100, 'Вкажіть назву ключа'), scopes: field.oneOf(['read', 'write']).default('read') },
    },
    ({ store, body, at }) => {
      const id = store.apiKey.nextId()
      const key = publishCode(store, 'apiKey', id, newKey(API_KEY_PREFIX))
      logAction(store, 'access', `Створено ключ API «${body.name}»`, at)
      return { ...store.apiKey.put({ ...body, id, prefix: key.slice(0, 10), created_at: at, last_used_at: null }), key }
    },
  ),
  route('DELETE /api/api-keys/:id', { right: 'owner' }, ({ store, params, at }) => {
    const { id, name } = store.apiKey.get(Number(params.id)) ?? refuse(404, 'Ключ не знайдено')
    store.apiKey.remove(id)
    withdrawCodesTo(store, 'apiKey', id)
    logAction(store, 'access', `Відкликано ключ API «${name}»`, at)
    emit(store, 'apiKey.revoked', { key: id }, at)
  }),
]
