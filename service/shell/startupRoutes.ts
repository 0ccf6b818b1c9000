import { isTestMode } from '../core/clock'
import { field } from '../core/fields'
import { route } from '../core/route'
import { NBU_RATES } from '../stock/rates'

const done = () => ({ ok: true })

export default [
  route('GET /api/nbu-rate', { right: 'public' }, () => ({ rate: NBU_RATES.USD })),
  // The client sends its report as text.
  route('POST /api/auth/client-error', { right: 'public', maxMb: 1, body: field.json(1_000_000) }, ({ body }) => {
    if (!isTestMode) console.warn('Client error:', JSON.stringify(body).slice(0, 1500))
    return done()
  }),
  route('POST /api/auth/landing', { right: 'public' }, done),
]
