import { useEffect, useRef } from 'react'
import type { UiPrefs } from './session'
import type { PageKey } from './shell'

export interface Toast {
  ok: boolean
  title?: string
  text?: string
  ms?: number
  /** A way back, for as long as it stands there. */
  action?: { label: string; run: () => unknown }
  /** Its subject: a later notice of the same one takes its place. */
  about?: string
  /** In the middle, where no card of a call comes to stand. */
  isCentered?: boolean
}

/** Card of the shop editor that opens unfolded. */
export type ShopEditorFocus =
  | 'market'
  | 'prom'
  | 'rozetka'
  | 'horoshop'
  | 'np'
  | 'rz_delivery'
  | 'ukrposhta'
  | 'ukrposhta_sender'
  | 'meest'
  | 'telegram'
  | 'sms'
  | 'bank'
  | 'acquiring'
  | 'fees'
  | 'requisites'

export interface FirstSyncInfo {
  mkt?: string
  label?: string
  module?: boolean
}

export interface OrdersFilterHandoff {
  status?: string
  delivery?: string
  attention?: string
  awaitingFiscal?: boolean
  at?: number
}

/** A carrier's full form. It stays while the order card changes or closes under it. */
export interface WaybillFormRequest {
  orderId: number
  form: 'nova_poshta' | 'rozetka_delivery' | 'meest_by_rozetka' | 'meest'
}

/** A register's question. Like a waybill's form it stays, whatever becomes of the order card. */
export interface ReceiptFormRequest {
  orderId: number
  mode: 'issue' | 'reissue' | 'return' | 'prepay'
}

/** Switches a page's quick filter. */
type FilterEvents = { [P in PageKey as `apply-filter:${P}`]: { key: string } }

/** Every event by which screens speak to the shell and to each other: its name after "kordyx:", and its detail. */
export interface KordyxEvents extends FilterEvents {
  toast: Toast
  'signed-in': undefined
  'channels-changed': undefined
  'open-settings': { section?: string } | undefined
  'open-support': undefined
  /** `isErrand`: whoever is done with the shop goes back to where it was asked for, not to the list of shops. */
  'open-shops': { shopId?: number; focus?: ShopEditorFocus; isErrand?: boolean } | undefined
  'open-notify': undefined
  'open-command': undefined
  'open-automations': undefined
  'open-feature-guide': { q?: string } | undefined
  'open-ai': undefined
  'open-accounts': undefined
  'open-lightbox': { url: string; name?: string }
  'open-product': { id: number; marketplace?: string }
  'open-product-content': { shop_id: number; product_id: number }
  'open-order': { q: string }
  'open-pick-links': undefined
  'open-ttn-today': undefined
  /** What has come to a bank account. It stays while what led there is settled by it. */
  'open-incomings': { shopId: number; provider: 'mono' | 'novapay' }
  'waybill-form': WaybillFormRequest
  'receipt-form': ReceiptFormRequest
  'orders-filter': OrdersFilterHandoff
  'set-orders-view': string
  /** `isPressed`: an alert was, so its buyer comes before one who is being written to for the first time. */
  'chats-focus': { unread?: boolean; threadId?: number; at?: number; isPressed?: boolean }
  'import-file': { file: File; at?: number }
  'finance-add': Record<string, never>
  'mono-reconcile': Record<string, never>
  'stock-search': { q: string }
  'first-sync': FirstSyncInfo | undefined
  'print-barcode': { sku: string; name: string }
  'wizard-mkt': string
  'onb-callback': { topic?: string } | undefined
  'stock-reconcile': undefined
  softphone: undefined
}
export type KordyxEvent = keyof KordyxEvents

export function sendEvent<N extends KordyxEvent>(
  name: N,
  ...[detail]: undefined extends KordyxEvents[N] ? [KordyxEvents[N]?] : [KordyxEvents[N]]
) {
  window.dispatchEvent(new CustomEvent(`kordyx:${name}`, { detail }))
}

/** Returns the function that stops listening. */
export function onEvent<N extends KordyxEvent>(name: N, handle: (detail: KordyxEvents[N]) => void): () => void {
  const listener = (event: Event) => {
    // A sender outside our code may leave out the detail: that counts as none.
    handle(((event as CustomEvent).detail ?? undefined) as KordyxEvents[N])
  }
  window.addEventListener(`kordyx:${name}`, listener)
  return () => window.removeEventListener(`kordyx:${name}`, listener)
}

export function useKordyxEvent<N extends KordyxEvent>(name: N, handle: (detail: KordyxEvents[N]) => void) {
  const latest = useRef(handle)
  latest.current = handle
  useEffect(() => onEvent(name, (detail) => latest.current(detail)), [name])
}

export const showToast = (toast: Toast) => sendEvent('toast', toast)

declare global {
  interface Navigator {
    /** Of Chromium's browsers alone. */
    connection?: { saveData: boolean }
  }
  interface Window {
    /** Set once a root is on the page: the watchdog of the start page looks at it. */
    __kxMounted?: boolean
    /** Made by the start page: the files of the bundles that the first screen may need, and the first questions to the server. */
    __kxBundles?: Record<string, string[]>
    __kxAsked?: {
      isPhone?: boolean
      token: string
      shop: string
      at: number
      answers: Record<string, Promise<Response>>
    }
    __kxFetchRest?: () => void
    /** Above zero while something runs that a reload would destroy. */
    __kxBusy?: number
    __kxUiPrefs?: UiPrefs | null
    /** Hand-offs to a screen that may not be on the page yet; they count for a few seconds. */
    __kxOrdersFilter?: OrdersFilterHandoff
    __kxChatsFilter?: { unread?: boolean; threadId?: number; at: number }
    __kxImportFile?: { file: File; at: number }
    __kxFinanceAdd?: number
  }
}

/** Keeps the page from reloading for a new build while `work` runs. */
export async function whileBusy<T>(work: Promise<T>): Promise<T> {
  window.__kxBusy = (window.__kxBusy ?? 0) + 1
  try {
    return await work
  } finally {
    window.__kxBusy = Math.max(0, (window.__kxBusy ?? 1) - 1)
  }
}
