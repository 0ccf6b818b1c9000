import { field } from '../core/fields'
import { refuse, route } from '../core/route'

/** Meta is played: these are the deletion requests that it has forwarded, by their confirmation codes. */
const REQUESTS = new Map([
  ['demo-completed', { status: 'completed', created_at: '2026-10-15T09:30:00' }],
  ['demo-not-found', { status: 'not_found', created_at: '2026-10-16T14:05:00' }],
  ['demo-pending', { status: 'pending' }],
])

export default [
  route(
    'GET /api/instagram/data-deletion/status',
    { right: 'public', query: { code: field.text().default('') } },
    ({ query }) => REQUESTS.get(query.code) ?? refuse(404, 'Запит не знайдено'),
  ),
]
