/** A seller's wish to be phoned, as the operator finds it. */
export interface CallbackRequestFacts {
  id: number
  user_id: number
  account_id: number
  email: string
  name: string
  phone: string
  topic: string
  created_at: string
  called_at: string | null
  admin_note: string | null
}
declare module '../core/facts' {
  interface CommonFacts {
    callbackRequest: CallbackRequestFacts
  }
}
