/*
 * Adds the requests for signup, letters, password reset and syncing to the shared Contract
 * interface. It holds types alone and leaves nothing to run.
 */
import type { LoginAnswer } from '@/core/coreContract'
import type { SellerKind, SignedIn } from '@/core/session'

/** Which advertisement brought a visitor. */
interface AdMatch {
  fb_event_id?: string
  fbp?: string
  fbc?: string
}

/**
 * The imports above make this file a module, and so this block extends the existing interface
 * instead of declaring a separate module.
 */
declare module '@/core/api/contract' {
  interface Contract {
    'POST /api/auth/signup': {
      body: AdMatch & {
        email: string
        password: string
        name: string | null
        phone: string | null
        seller?: SellerKind
        ref_code?: string
      }
    }
    'GET /api/auth/verify-email': { query: { token: string }; answer: SignedIn }
    'POST /api/auth/reset-password': { body: { token: string; new_password: string }; answer: LoginAnswer }
    'POST /api/auth/signup-lead': {
      /**
       * Here the seller is required, while signup itself takes it as optional.
       */
      body: AdMatch & { name: string; phone: string; seller: SellerKind; referrer?: string }
      answer: { lead_id?: number }
    }
    'POST /api/auth/link-lead': { body: { lead_id: number } }
    'POST /api/sync/all': object
    'POST /api/sync/rozetka/all': object
  }
}
