import { declareGaps, orNamed } from './api/contract'
import type { SetupHint } from './hints'
import type { SellerKind, SessionUser, SignedIn, UiPrefs } from './session'
import type { ShopRecord } from './shop'
import type { SyncState } from './sync'

/** A second factor may stand between the password and the session. */
export type LoginAnswer =
  (SignedIn & { need_2fa?: false }) | { need_2fa: true; challenge_token: string; token?: undefined }

declare module './api/contract' {
  interface Contract {
    'GET /api/auth/me': { answer: SessionUser }
    'POST /api/auth/login': { body: { email: string; password: string }; answer: LoginAnswer }
    /** Without `challenge_token` it switches the second factor on for who is signed in, and no new session begins. */
    'POST /api/auth/2fa/verify': {
      body: { challenge_token?: string; code: string }
      /** `spare_codes`: for the day when the phone with the app is lost. */
      answer: (SignedIn | { token?: undefined; user: SessionUser }) & { spare_codes?: string[] }
    }
    'POST /api/auth/forgot-password': { body: { email: string } }
    'POST /api/auth/change-password': { body: { current_password: string | null; new_password: string } }
    'POST /api/auth/update-profile': {
      body: {
        full_name?: string | null
        phone?: string | null
        signup_seller?: SellerKind | null
        /** Keeps what the profile has already. */
        only_if_empty?: boolean
      }
    }

    'GET /api/shops': { answer: { shops: ShopRecord[] } }
    'GET /api/sync/state': { answer: SyncState }
    'GET /api/me/ui-prefs': { answer: UiPrefs }
    /** What is left out stays as it is. */
    'PUT /api/me/ui-prefs': { body: UiPrefs }
    'GET /api/me/setup-status': { answer: { hints: SetupHint[] } }
    /** The name that an article's labels carry; it goes to no marketplace. */
    'GET /api/print-name': { query: { sku: string }; answer: { print_name?: string } }
    'PUT /api/print-name': { body: { sku: string; print_name: string } }
    /** Hryvnias for a dollar; 0 while it is not known. */
    'GET /api/nbu-rate': { answer: { rate: number } }
  }
}

declareGaps({
  'GET /api/auth/me': { full_name: null, phone: null, avatar_url: null, signup_seller: null },
  'GET /api/shops': {
    shops: orNamed('items', [{ name: '', currency: '', fop_parent_id: null, fiscal_provider: null }]),
  },
  'GET /api/sync/state': { running: [] },
  'GET /api/me/setup-status': { hints: [] },
  'GET /api/nbu-rate': { rate: 0 },
})
