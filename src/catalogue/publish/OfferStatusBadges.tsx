/*
 * Turns the publishing state of a supplier's offer into coloured pills, and separately into plain
 * lines of refusal. Both read the same status and error fields of the offer. The refusal list
 * holds an empty or false entry where a marketplace has no complaint, so its user has to skip
 * those.
 */
import { Pill, type Tone } from '@/ui_kit/Pill'
import type { SupplierOfferRecord } from '../supplierFeed'

type Badges = Readonly<Record<string, readonly [label: string, tone: Tone]>>

/**
 * A status that is not listed here gets no pill. The failed and partial ones are also those whose
 * error refusalsOf reports.
 */
const PROM_PUBLISH_BADGES: Badges = {
  published: ['На Prom', 'positive'],
  partial: ['Prom: частково', 'warning'],
  failed: ['Prom: помилка', 'negative'],
  publishing: ['Prom: публікується', 'accent'],
  queued: ['Prom: у черзі', 'accent'],
}
/**
 * Queued and creating read the same to the seller, so both statuses share one label.
 */
const ROZETKA_CREATE_BADGES: Badges = {
  queued: ['Rozetka: створюється', 'accent'],
  creating: ['Rozetka: створюється', 'accent'],
  created: ['Rozetka: створено', 'positive'],
  failed: ['Rozetka: помилка', 'negative'],
  unknown: ['Rozetka: перевірте', 'warning'],
}
const MODERATION_HINT = 'Створено в кабінеті Rozetka — далі модерація Rozetka'

/** What the marketplaces did not take, for a phone: nothing hovers there. */
export const refusalsOf = ({ prom_status, prom_error, rz_status, rz_error }: SupplierOfferRecord) => [
  (prom_status === 'failed' || prom_status === 'partial') && prom_error && `Prom: ${prom_error}`,
  (rz_status === 'failed' || rz_status === 'unknown') && rz_error && `Rozetka: ${rz_error}`,
]

/** Where an offer is published, or on its way to. */
export function OfferStatusBadges({ offer }: { offer: SupplierOfferRecord }) {
  // A missing status is looked up under a key that the table lacks, which gives undefined and
  // hence no pill.
  const prom = PROM_PUBLISH_BADGES[offer.prom_status ?? '']
  const rozetka = ROZETKA_CREATE_BADGES[offer.rz_status ?? '']
  // Without this an offer with nothing to tell would still leave an empty wrapper in the layout.
  if (!prom && !rozetka && !offer.on_rozetka && !offer.on_epicentr) return null
  // The creation pill and the price list pill for Rozetka are independent, so one offer can carry
  // both.
  return (
    <div className="offer-badges">
      {prom && (
        <Pill tone={prom[1]} title={offer.prom_error ?? undefined}>
          {prom[0]}
        </Pill>
      )}
      {rozetka && (
        <Pill tone={rozetka[1]} title={offer.rz_error || (offer.rz_status === 'created' ? MODERATION_HINT : undefined)}>
          {rozetka[0]}
        </Pill>
      )}
      {offer.on_rozetka && <Pill title="У вашому прайсі для Rozetka">Rozetka (прайс)</Pill>}
      {offer.on_epicentr && <Pill title="У вашому прайсі для Епіцентру">Епіцентр</Pill>}
    </div>
  )
}
