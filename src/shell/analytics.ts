import { getToken } from '@/core/api/browserSession'
import type { SessionUser } from '@/core/session'
import { withoutKeys } from './withoutKeys'

/** Each outside tool is off unless the build names an account for it. */
const RECORDER: string | undefined = import.meta.env.VITE_RECORDER_ID
const AD_ACCOUNT: string | undefined = import.meta.env.VITE_AD_ACCOUNT_ID
const AD_SIGN_UP: string | undefined = import.meta.env.VITE_AD_SIGN_UP_LABEL
const WEB_ANALYTICS: string | undefined = import.meta.env.VITE_WEB_ANALYTICS_ID
const ERROR_REPORTS: string | undefined = import.meta.env.VITE_ERROR_REPORTS_URL
const PIXEL: string | undefined = import.meta.env.VITE_PIXEL_ID

type Parameters = Record<string, unknown>
type Command = (...words: unknown[]) => void
type Pixel = Command & { callMethod?: Command; queue?: unknown[]; push?: Command; loaded?: boolean; version?: string }
declare global {
  interface Window {
    dataLayer?: unknown[]
    gtag?: Command
    clarity?: Command & { q?: unknown[] }
    fbq?: Pixel
    _fbq?: Pixel
  }
}

/** Client events that the pixel knows under a name of its own. */
const AD_EVENT_MAP: Record<string, string> = {
  sign_up: 'CompleteRegistration',
  signup_contact: 'Lead',
}

/** No tool's failure may reach a screen. */
function attempt(...steps: (() => void)[]) {
  for (const step of steps)
    try {
      step()
    } catch {}
}

/** The tools send the page's address out. While it holds a secret they wait; a dropper's address always does. */
const isAddressSecret = () => location.pathname.startsWith('/drop/') || /[?&](auth_)?token=/.test(location.search)
function whenAddressIsClean(start: () => void) {
  if (!isAddressSecret()) return start()
  const timer = setInterval(() => {
    if (isAddressSecret()) return
    clearInterval(timer)
    start()
  }, 500)
}

function loadScript(address: string) {
  whenAddressIsClean(() => {
    const script = document.createElement('script')
    script.async = true
    script.src = address
    document.head.append(script)
  })
}

function startRecorder(id: string) {
  if (window.clarity) return
  const clarity: NonNullable<Window['clarity']> = (...words) => {
    clarity.q ??= []
    clarity.q.push(words)
  }
  window.clarity = clarity
  // Keys and buyers' data stand on the pages as text: no text is recorded.
  document.body.setAttribute('data-clarity-mask', 'true')
  loadScript(`https://www.clarity.ms/tag/${id}`)
}

/** The start page has made its queue already. */
function startSiteTag(id: string) {
  loadScript(`https://www.googletagmanager.com/gtag/js?id=${id}`)
  window.gtag?.('js', new Date())
  if (AD_ACCOUNT) window.gtag?.('config', AD_ACCOUNT)
  if (WEB_ANALYTICS) window.gtag?.('config', WEB_ANALYTICS, { anonymize_ip: true })
}

let errorReports: typeof import('@sentry/browser') | undefined
async function startErrorReports(dsn: string) {
  try {
    const tool = await import('@sentry/browser')
    tool.init({
      dsn,
      environment: 'production',
      tracesSampleRate: 0,
      // The addresses of requests and pages are in it.
      beforeSend: (event) => JSON.parse(withoutKeys(JSON.stringify(event))),
    })
    errorReports = tool
  } catch (problem) {
    console.warn('Error reports are off:', problem)
  }
}

function startPixel(id: string) {
  if (window.fbq) return
  const pixel: Pixel = (...words) => {
    if (pixel.callMethod) pixel.callMethod(...words)
    else pixel.queue?.push(words)
  }
  Object.assign(pixel, { push: pixel, loaded: true, version: '2.0', queue: [] })
  window.fbq = pixel
  window._fbq ??= pixel
  loadScript('https://connect.facebook.net/en_US/fbevents.js')
  pixel('init', id)
  pixel('track', 'PageView')
}

export function initAnalytics() {
  attempt(
    () => RECORDER && startRecorder(RECORDER),
    () => (WEB_ANALYTICS ?? AD_ACCOUNT) && startSiteTag((WEB_ANALYTICS ?? AD_ACCOUNT) as string),
    () => ERROR_REPORTS && whenAddressIsClean(() => void startErrorReports(ERROR_REPORTS)),
    // Signed-in people are not followed by the pixel.
    () => PIXEL && getToken() === null && startPixel(PIXEL),
  )
}

function pixelData({ value, currency }: Parameters): Parameters {
  if (value !== undefined) return { value: Number(value) || 0, currency: currency ?? 'USD' }
  return currency === undefined ? {} : { currency }
}

/** Reports an event to every tool that is on. */
export function track(name: string, parameters: Parameters = {}, eventId?: string) {
  const known = AD_EVENT_MAP[name]
  attempt(
    () => window.clarity?.('event', name),
    () => {
      window.gtag?.('event', name, parameters)
      if (name === 'sign_up' && AD_SIGN_UP) window.gtag?.('event', 'conversion', { send_to: AD_SIGN_UP })
    },
    () => errorReports?.addBreadcrumb({ category: 'event', message: name, data: parameters }),
    () =>
      window.fbq?.(
        known ? 'track' : 'trackCustom',
        known ?? name,
        known ? pixelData(parameters) : parameters,
        ...(eventId ? [{ eventID: eventId }] : []),
      ),
  )
}

/** Tells every tool who is signed in. */
export function identifyUser(user: Partial<SessionUser> | null) {
  if (!user?.id) return
  const { id, email } = user
  attempt(
    () => {
      window.clarity?.('identify', email || String(id), undefined, undefined, email)
      if (user.is_superadmin) window.clarity?.('set', 'role', 'admin')
    },
    () => errorReports?.setUser({ id, email }),
    () => window.gtag?.('set', { user_id: String(id) }),
    () => {
      if (PIXEL && email) window.fbq?.('init', PIXEL, { em: email.trim().toLowerCase(), external_id: String(id) })
    },
  )
}
