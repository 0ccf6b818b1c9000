import type { LoginAnswer } from '@/core/coreContract'
import type { SellerKind, SignedIn } from '@/core/session'
import type { Attempt } from './attempt'

export type Mode = 'login' | 'signup' | 'forgot' | 'reset'
export type Step = 'credentials' | '2fa' | 'contact' | 'verify-sent' | 'forgot-sent'

/** What the person has typed, in whichever form. */
export interface Draft {
  email: string
  password: string
  repeated: string
  code: string
  name: string
  phone: string
  seller: SellerKind | null
  promo: string
}

/** Every form of the screen gets the same. */
export interface FormProps {
  draft: Draft
  onChange: (change: Partial<Draft>) => void
  attempt: Attempt
  /** Whether the passwords can be read. */
  isShown: boolean
  onShow: (isShown: boolean) => void
  /** Passwords, codes and errors do not come along. */
  onMode: (mode: Mode) => void
  /** Another step of the same way; `secret` is what the server needs to know it by. */
  onStep: (step: Step, secret?: string) => void
  secret: string
  onSession: (session: SignedIn) => void
}

/** Into the workspace, or first to the code of the second factor. */
export const goOn = (answer: LoginAnswer, { onStep, onSession }: FormProps) =>
  answer.need_2fa ? onStep('2fa', answer.challenge_token) : onSession(answer)
