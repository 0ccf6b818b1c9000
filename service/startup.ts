import { isTestMode } from './clock'
import { route } from './route'

/** Hryvnias per dollar: the National Bank's rate changes once a day, the demo's never. */
const NBU_RATE = 41.5
const done = () => ({ ok: true })

export default [
  route('GET /api/nbu-rate', () => ({ rate: NBU_RATE }), { isPublic: true }),
  route('GET /api/me/ui-prefs', ({ user }) => user.ui_prefs ?? {}),
  // The client sends its report as text.
  route<unknown>(
    'POST /api/auth/client-error',
    ({ body }) => {
      if (!isTestMode) console.warn('Client error:', JSON.stringify(body).slice(0, 1500))
      return done()
    },
    { isPublic: true, maxMb: 1 },
  ),
  route('POST /api/auth/landing', done, { isPublic: true }),
  route('POST /api/onboarding/app-seen', done),
]
