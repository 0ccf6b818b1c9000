import type { Contract } from '@/core/api/contract'

// The hosted server belongs to somebody else, and its interface stays as it is. What this service gives beyond that is an
// extra: each one is entered here, and after `POST /test/hosted` it is gone. The client is right without it. Such a field is
// optional in its record, or its gap is reckoned from others, and the button for such a route is there only where the answer
// holds the field that came with it. What the hosted server knows as well never means more here than it does there.

type Names = { readonly [Key in keyof Contract]?: readonly string[] }

/** Fields that no answer of the hosted server has. */
export const EXTRA_FIELDS: readonly string[] = [
  // Of orders and their money
  'asks_to_cancel',
  'buyer_note',
  'collected_on_delivery',
  'collected_short',
  'is_marked',
  'is_missing',
  'is_prepaid_removable',
  'is_taken_back',
  'is_written_off',
  'joinable',
  'joined_no',
  'overpaid',
  'paid_to_carrier',
  'receipt_by_prom',
  'told_sum',
  'prepaid_by_bank',
  'ttn_shared',
  'ttn_untold',
  'twin_no',
  'uncredited',
  'uncredited_at',
  // Of goods
  'has_landing',
  'has_marketplaces',
  'is_counted_apart',
  'is_in_kit',
  'is_on_marketplaces',
  'kept_costs',
  'kept_prices',
  'keeps_own_qty',
  'new_costs',
  'own_qty',
  'price_before',
  'price_list',
  'pushed_qty',
  'qty_to_sell',
  'scarcest_qty',
  'shared_with',
  'suggest_price',
  'suggest_qty',
  'suggest_to_send',
  'to_send',
  'to_send_qty',
  'uncounted',
  'unread_sheets',
  'untold_places',
  'value_by_channel',
  'value_own',
  // Of cards at marketplaces
  'is_outdated',
  'prom_shops',
  // Of buyers
  'known_name',
  'texted_today',
  // Of the account
  'ended_keys',
  'is_current',
  'is_missed',
  'prom_receipts_since',
  'spare_codes',
  // Of figures
  'ads_hub_spend',
  'min_wage_year',
  'own_shipping',
  'revenue_without_fee',
]
/** Fields whose names stand for something else in other answers. */
export const EXTRA_FIELDS_OF: Names = {
  'GET /api/cashflow/cumulative': ['unread'],
  'GET /api/invoices': ['rest'],
  // The last day of a card's discount
  'GET /api/master-stock': ['until'],
  'GET /api/listing/drafts': ['prom_price'],
  'GET /api/me/telegram': ['user'],
  'GET /api/np/ttn-today': ['ttn_printed'],
  'GET /api/orders/list': ['prepaid'],
  'GET /api/orders/summary': ['sold'],
  'GET /api/storefront/:slug': ['knows_forms'],
  'GET /api/shops/:id/mono/incoming': ['doubt', 'missing', 'noted', 'surplus'],
}
export const EXTRA_ROUTES: readonly (keyof Contract)[] = [
  'DELETE /api/orders/:id/prepayment',
  'PATCH /api/me/telegram/chats/:id',
  'POST /api/dropper-orders/:id/take-back',
  'PUT /api/orders/:id/told-sum',
]
/** Of the query or the body. */
export const EXTRA_PARAMETERS: Names = {
  'POST /api/invoices/:id/mark-paid': ['unset'],
  'POST /api/manual/import-file': ['counts_shelf'],
  'POST /api/manual/orders': ['thread_id'],
  'POST /api/master-stock/batch': ['incoming'],
  'POST /api/orders/:id/mark-paid': ['is_rest'],
  'POST /api/storefront/:slug/order': ['form_key'],
  'POST /api/suppliers/feeds/:id/link': ['owns_none'],
  'POST /api/suppliers/feeds/:id/link-suggested': ['owns_none'],
  'PUT /api/finance/single-tax/group': ['year'],
}
