import { forgetActing, storeActiveShop } from '@/core/api/browserSession'
import { isRefusal } from '@/core/api/failures'
import { sendJson } from '@/core/api/requests'
import { type SellerKind, type SessionUser, storedUser } from '@/core/session'
import { keepText, readText, removeKey, writeText } from '@/core/storage'
import { dropAddressParameters } from '../address'
import { identifyUser, track } from '../analytics'

const ignore = () => {}
const bearer = (token: string) => ({ Authorization: `Bearer ${token}` })

/** Keeps a new session, in place of any that the address names; what the person told before there was an account is linked to it in the background. */
export function storeSession(token: string, user: SessionUser) {
  // The chosen shop is another account's.
  if (storedUser()?.id !== user.id) storeActiveShop('')
  keepText('kordyx_token', token)
  keepText('kordyx_user', JSON.stringify(user))
  forgetActing()
  const lead = readText('kx_lead_id')
  if (lead)
    sendJson('POST', '/api/auth/link-lead', { lead_id: Number(lead) }, { headers: bearer(token) }).then(
      () => removeKey('kx_lead_id'),
      ignore,
    )
  // One that was refused would throw this session out again at the next reload.
  dropAddressParameters('auth_token', 'signup')
  identifyUser(user)
  track('login')
}

const PENDING = ['pending_signup_name', 'pending_signup_phone', 'pending_signup_seller'] as const

/** A sign-up with Google knows nothing of the answers given before it: they follow now. */
function completeProfile(token: string) {
  const [full_name, phone, seller] = PENDING.map((key) => readText(key) || null)
  const signup_seller = seller as SellerKind | null
  if (!full_name && !phone && !signup_seller) return
  const profile = { full_name, phone, signup_seller, only_if_empty: true }
  const forget = () => PENDING.forEach(removeKey)
  sendJson('POST', '/api/auth/update-profile', profile, { headers: bearer(token) }).then(forget, (problem) => {
    // Without an answer they wait for the next time.
    if (isRefusal(problem)) forget()
  })
}

/** Keeps the session that came with the address. Fails when nothing can be stored. */
export function keepAddressSession(token: string, user: SessionUser) {
  // Where a seller begins hangs on it, and the server learns of it only now.
  const signup_seller = user.signup_seller ?? (readText('pending_signup_seller') as SellerKind | null)
  storeSession(token, { ...user, signup_seller })
  if (!user.is_superadmin) {
    if (readText('kx_page') === 'admin') writeText('kx_page', 'overview')
    if (location.hash.includes('admin')) history.replaceState(history.state, '', location.pathname + location.search)
  }
  completeProfile(token)
}
