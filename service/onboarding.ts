import { textOf } from './body'
import { route } from './route'
import { askedSlowly, refusalOf } from './shopsChecks'

export default [
  // Nobody leads new sellers step by step yet; the counts are for those who watch their first orders arrive.
  route('GET /api/onboarding/state', ({ store }) => ({
    eligible: false,
    steps: [],
    answers: {},
    context: { orders: store.order.all().length, products: store.listing.all().length },
  })),
  route<{ token?: string }>('POST /api/onboarding/check-prom', ({ body }) => {
    const message = refusalOf('prom_api_token', textOf(body.token))
    return askedSlowly(body, message ? { ok: false, message } : { ok: true, message: 'Токен працює' })
  }),
]
