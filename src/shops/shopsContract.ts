/*
 * Types the requests and answers of the shop settings, from the shops themselves to sites, banks,
 * registers, fees and carriers. The records come first, and the module declaration then merges
 * them into the shared Contract under keys of method and path, which type the calls in shopsData.
 * The types are gone at run time, but declareGaps at the end is a real call that runs when the
 * module is loaded. A type-only import doesn't load it, so the bare import in shopsData is needed.
 */
import type { RoutineSwitch } from '@/automations/automationsContract'
import { declareGaps } from '@/core/api/contract'
import type { ShopCredentials, ShopRecord } from '@/core/shop'
import type { BankBalanceRecord, BankIncomingRecord } from './incomings'

/** What is absent or null stays as it is, "" erases. */
export type ShopFields = Partial<ShopCredentials> &
  Partial<Pick<ShopRecord, 'name' | 'legal_name' | 'edrpou' | 'iban' | 'legal_address' | 'vat_payer'>> & {
    vchasno_edo_token?: string
  }

/**
 * An error's body can end up here too: checkAnswer returns the body of a failed request as this
 * type. Both fields are optional, so a missing `ok` has to be reckoned with.
 */
export interface CheckAnswer {
  ok?: boolean
  message?: string
}

/**
 * The check and the connection take the same body, so both can be built by one function from the
 * same typed texts. Null has a different meaning in each of the two fields that allow it.
 */
export interface HoroshopAccess {
  domain: string
  login: string
  /** null keeps the stored one. */
  password: string | null
  /** null: no stock is sent to the site. */
  warehouse: string | null
}

/**
 * The names may be absent as well as null, so a test against just one of the two would miss the
 * other.
 */
export interface MerchantRecord {
  merchant_name?: string | null
  edrpou?: string | null
  saved?: boolean
}

/**
 * Kept for the account, not for one shop: its path has no id. The same shape is sent and answered.
 */
interface ProfitMode {
  simple: boolean
}

/**
 * Tells only whether a password and a token are stored, never their values, so a form can't fill
 * those fields in from here.
 */
export interface MeestSettingsRecord {
  connected: boolean
  login: string
  has_password: boolean
  has_token: boolean
  contract_id: string
  sender: { name: string; phone: string; branch_id: string; branch_label: string }
  /** A branch that the shop's own orders leave from. */
  suggested_branch_id?: string
}

export interface MeestBranchRecord {
  id: string
  label: string
  /** In kg. */
  max_weight?: number
}

/**
 * The sender is flat here but nested in the settings: `sender.branch_id` there is
 * `sender_branch_id` here. saveMeest adds the shop's id to whatever fields are given.
 */
export interface MeestChange {
  login?: string
  password?: string
  api_token?: string
  contract_id?: string
  sender_name?: string
  sender_phone?: string
  sender_branch_id?: string
  sender_branch_label?: string
}

/**
 * There is no `ok` here. testMeest passes the request on without checkAnswer, so a failed one
 * rejects and doesn't arrive as a record.
 */
export interface MeestCheck {
  message?: string
  allowed_cod?: boolean
  contract_error?: string | null
}

/**
 * Picked from ShopRecord, so names and types follow it, and a field renamed there fails to compile
 * here.
 */
export type FeeSettings = Pick<ShopRecord, 'cod_novapay_tariff' | 'cod_novapay_bank' | 'prom_payout'>

/** The ФОП as Ukrposhta registers it, once. */
export interface UkrposhtaSenderRequest {
  /**
   * The shop goes into the body because the path has no id. The other fields are required strings,
   * so one that doesn't apply, such as the apartment, can't be left out or null.
   */
  shop_id: number
  last_name: string
  first_name: string
  middle_name: string
  tin: string
  phone: string
  postcode: string
  region: string
  district: string
  city: string
  street: string
  house: string
  apartment: string
}

interface NovaPayStatus {
  connected: boolean
  /** Until its key runs out. */
  days_left: number | null
}

/** null: not typed. */
export interface MeestAccess {
  /**
   * Unlike in MeestChange, the three keys must be present, with null for what wasn't typed.
   */
  login: string | null
  password: string | null
  api_token: string | null
}

declare module '@/core/api/contract' {
  // `:id` in a key is filled in by `at`, as in `at('/api/shops/:id', { id })`. An entry of plain
  // `object` describes neither body nor answer.
  interface Contract {
    'POST /api/shops': {
      /** `same_fop_as`: another cabinet of that shop's ФОП. */
      body: ShopFields & { same_fop_as?: number }
      /**
       * `shop` may be missing even from a successful answer. NewShop then treats the shop as
       * possibly made and looks for it in the list.
       */
      answer: { shop?: ShopRecord }
    }
    'PATCH /api/shops/:id': { body: ShopFields }
    'DELETE /api/shops/:id': object

    'POST /api/shops/:id/verify-rozetka': {
      body: { login: string | null; password: string | null }
      answer: CheckAnswer
    }
    'POST /api/onboarding/check-prom': { body: { token: string }; answer: CheckAnswer }
    'POST /api/sync/kasta/products': object
    'POST /api/shops/:id/woocommerce': {
      body: { store_url: string; consumer_key: string; consumer_secret: string }
    }
    'DELETE /api/shops/:id/woocommerce': object
    'POST /api/shops/:id/magento': { body: { url: string; api_user: string; api_key: string } }
    'DELETE /api/shops/:id/magento': object
    'POST /api/shops/:id/horoshop/check': { body: HoroshopAccess; answer: { message?: string } }
    'POST /api/shops/:id/horoshop': { body: HoroshopAccess }
    'DELETE /api/shops/:id/horoshop': object
    'POST /api/shops/:id/api-key': { answer: { api_key?: string } }
    'DELETE /api/shops/:id/api-key': object
    'GET /api/olx/oauth/start': { query: { shop_id: number }; answer: { url?: string } }
    'POST /api/auth/desktop-link': { answer: { email: string } }

    /** A token of null checks the stored one. */
    'POST /api/shops/:id/mono-acquire/verify': { body: { token: string | null; save: boolean }; answer: MerchantRecord }
    'GET /api/shops/:id/novapay/status': { answer: NovaPayStatus }
    'POST /api/shops/:id/novapay/setup': { body: { login: string; refresh_token: string; certificate: string } }
    'DELETE /api/shops/:id/novapay': object
    'POST /api/shops/:id/mono/setup': { body: { token: string } }
    'DELETE /api/shops/:id/mono': object
    /** A bank that is still being asked is `pending`: ask again. */
    'GET /api/mono/balances': { answer: { items: BankBalanceRecord[] } }
    /** Payments that nobody has looked at yet, in all and by the shop's id. */
    'GET /api/mono/pending-count': { answer: { count: number; by_shop: Record<string, number> } }
    'POST /api/mono/mark-viewed': object
    'GET /api/shops/:id/mono/incoming': { query: { days: number }; answer: { incoming: BankIncomingRecord[] } }
    'GET /api/shops/:id/novapay/incoming': { query: { days: number }; answer: { incoming: BankIncomingRecord[] } }

    'POST /api/shops/:id/vchasno/setup': { body: { token: string; taxgrp: string } }
    'POST /api/shops/:id/checkbox/setup': { body: { license_key: string; pin_code: string } }
    /** Whichever register it is. */
    'DELETE /api/shops/:id/checkbox': object
    'PATCH /api/shops/:id/automation/prom-pay-receipt': RoutineSwitch
    'POST /api/shops/:id/fee-settings': { body: FeeSettings }
    'GET /api/finance/profit-mode': { answer: ProfitMode }
    'POST /api/finance/profit-mode': { body: ProfitMode; answer: ProfitMode }

    'GET /api/meest/settings': { query: { shop_id: number }; answer: MeestSettingsRecord }
    'POST /api/meest/settings': { body: MeestChange & { shop_id: number; disconnect?: true } }
    'POST /api/meest/test': { body: MeestAccess & { shop_id: number }; answer: MeestCheck }
    'GET /api/meest/branches': {
      /**
       * findMeestBranches searches by `q`, while meestBranch asks by `branch_id` and takes the
       * first item, which is undefined when the list is empty.
       */
      query: { shop_id: number; q?: string; branch_id?: string }
      answer: { items: readonly MeestBranchRecord[] }
    }
    'POST /api/ukrposhta/sender/setup': { body: UkrposhtaSenderRequest }
  }
}

/**
 * Both bank feeds have the same answer type and share this entry; `as const` keeps its values
 * literal and readonly.
 */
const INCOMINGS = { incoming: [{ description: '', comment: '', match: null }] } as const

declareGaps({
  'POST /api/auth/desktop-link': { email: 'вашу пошту' },
  'GET /api/shops/:id/novapay/status': { connected: false, days_left: null },
  'GET /api/mono/balances': { items: [{ shop_name: '', balance: null, pending: false, error: null }] },
  'GET /api/mono/pending-count': { count: 0, by_shop: {} },
  'GET /api/shops/:id/mono/incoming': INCOMINGS,
  'GET /api/shops/:id/novapay/incoming': INCOMINGS,
  'GET /api/finance/profit-mode': { simple: false },
  'GET /api/meest/settings': {
    connected: false,
    login: '',
    has_password: false,
    has_token: false,
    contract_id: '',
    sender: { name: '', phone: '', branch_id: '', branch_label: '' },
  },
  'GET /api/meest/branches': { items: [{ label: '' }] },
})
