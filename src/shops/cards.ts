/*
 * Builds the ordered list of cards for the shop editor. An entry carries a key, a group and one
 * component: `Own` takes no props and works before a shop exists, `Card` has to be given a saved
 * shop and a callback. The channel and carrier records are flattened first, then the contact,
 * paper, money and social cards follow in the order written. An entry may also bring a condition
 * on the shop, which decides whether it is shown.
 */
import type { ComponentType } from 'react'
import type { CONTACT_CARDS } from '@/conversations/shopCards'
import { loadable } from '@/core/loading/loadable'
import { isFieldHidden } from '@/core/rights'
import type { ShopRecord } from '@/core/shop'
import type { CarrierKey } from '@/core/vocab/carriers'
import type { ConnectedKey } from '@/core/vocab/channels'
import { MeestCard } from './carriers/MeestCard'
import { NovaPoshtaCard } from './carriers/NovaPoshtaCard'
import { RozetkaDeliveryCard } from './carriers/RozetkaDeliveryCard'
import { UkrposhtaCard } from './carriers/UkrposhtaCard'
import { UkrposhtaSenderCard } from './carriers/UkrposhtaSenderCard'
import { EpicentrCard } from './marketplaces/EpicentrCard'
import { KastaCard } from './marketplaces/KastaCard'
import { PromCard } from './marketplaces/PromCard'
import { RozetkaCard } from './marketplaces/RozetkaCard'
import { FiscalReceiptsCard } from './money/FiscalReceiptsCard'
import { LiqPayCard } from './money/LiqPayCard'
import { MonoAcquiringCard } from './money/MonoAcquiringCard'
import { MonobankStatementCard } from './money/MonobankStatementCard'
import { NovaPayCard } from './money/NovaPayCard'
import { PaymentRequisitesCard } from './money/PaymentRequisitesCard'
import { ProfitFeesCard } from './money/ProfitFeesCard'
import { VchasnoEdoCard } from './money/VchasnoEdoCard'
import { HoroshopCard } from './sites/HoroshopCard'
import { MagentoCard } from './sites/MagentoCard'
import { SiteApiKeyCard } from './sites/SiteApiKeyCard'
import { WooCommerceCard } from './sites/WooCommerceCard'

export interface ShopCardProps {
  shop: ShopRecord
  /** A change was saved: the editor closes, or reads the shop anew while another card holds unsaved text. */
  onChanged: () => void
}

/**
 * `Entry.group` is typed by these keys, so a card cannot name a group that is missing here, and a
 * group that is taken away stops its cards from compiling.
 */
export const CARD_GROUPS = {
  marketplaces: 'Маркетплейси',
  sites: 'Свій сайт',
  carriers: 'Доставка',
  contacts: 'Чати, дзвінки й SMS',
  papers: 'Чеки, документи й API',
  money: 'Рахунки й прийом оплат',
  social: 'Оголошення й соцмережі',
}

interface Entry {
  /**
   * `AfterSaving` finds cards by this key through plain strings. A renamed key compiles there, but
   * its row silently drops out of the list.
   */
  key: string
  group: keyof typeof CARD_GROUPS
  /** Always, unless this says otherwise. */
  isShown?: (shop: ShopRecord) => boolean
}
/** Its texts belong to the editor and can be filled in before there is a shop. */
interface OwnEntry extends Entry {
  Own: ComponentType
}
/**
 * The component wants a `ShopRecord` that is not null, so it can be rendered only once the shop is
 * stored.
 */
interface SavedShopEntry extends Entry {
  Card: ComponentType<ShopCardProps>
}
/**
 * There is no tag field: which of `Own` and `Card` is present tells the two kinds apart.
 */
export type ShopCardEntry = OwnEntry | SavedShopEntry

/**
 * The import stands inside the loader, so the conversations module is fetched only when the loader
 * runs; the import at the top is of a type and leaves nothing at run time. Call this at module
 * level, as below: a call during render would make a new component type each time, and React would
 * mount the card afresh and lose its state.
 */
const contactCard = (key: keyof typeof CONTACT_CARDS, group: Entry['group'] = 'contacts'): SavedShopEntry => ({
  key,
  group,
  Card: loadable(async () => ({ default: (await import('@/conversations/shopCards')).CONTACT_CARDS[key] })),
})

/**
 * Keyed by the channel vocabulary, so a connected channel without a card does not compile.
 * `Object.values` keeps the order written here, which makes it the order of the cards.
 */
const CHANNEL_CARDS: Record<ConnectedKey, ShopCardEntry> = {
  prom: { key: 'prom', group: 'marketplaces', Own: PromCard },
  rozetka: { key: 'rozetka', group: 'marketplaces', Own: RozetkaCard },
  epicentr: { key: 'epicentr', group: 'marketplaces', Own: EpicentrCard },
  kasta: { key: 'kasta', group: 'marketplaces', Own: KastaCard },
  woocommerce: { key: 'woocommerce', group: 'sites', Card: WooCommerceCard },
  magento: { key: 'magento', group: 'sites', Card: MagentoCard },
  horoshop: { key: 'horoshop', group: 'sites', Card: HoroshopCard },
}
/**
 * Lists, because one carrier may need several cards. Flattened, they give rz_delivery, np,
 * ukrposhta, ukrposhta_sender, meest; the sender card waits until the shop has its Ukrposhta
 * tokens.
 */
const CARRIER_CARDS: Record<CarrierKey, ShopCardEntry[]> = {
  rozetka_delivery: [{ key: 'rz_delivery', group: 'carriers', Own: RozetkaDeliveryCard }],
  nova_poshta: [{ key: 'np', group: 'carriers', Own: NovaPoshtaCard }],
  ukrposhta: [
    { key: 'ukrposhta', group: 'carriers', Own: UkrposhtaCard },
    { key: 'ukrposhta_sender', group: 'carriers', Card: UkrposhtaSenderCard, isShown: (shop) => shop.has_ukrposhta },
  ],
  meest: [{ key: 'meest', group: 'carriers', Card: MeestCard }],
}

/** The cards of the shop editor, in their order. Those of other subsystems load by themselves. */
export const SHOP_CARDS: readonly ShopCardEntry[] = [
  ...Object.values(CHANNEL_CARDS),
  ...Object.values(CARRIER_CARDS).flat(),
  contactCard('telegram'),
  { ...contactCard('viber_bot'), isShown: (shop) => shop.has_viber_bot },
  contactCard('viber_number'),
  contactCard('whatsapp'),
  contactCard('tiktok'),
  contactCard('binotel'),
  contactCard('echat_voip'),
  contactCard('stream'),
  contactCard('sms'),
  { key: 'fiscal', group: 'papers', Card: FiscalReceiptsCard },
  { key: 'requisites', group: 'papers', Card: PaymentRequisitesCard },
  { key: 'fees', group: 'papers', Card: ProfitFeesCard, isShown: () => !isFieldHidden('profit') },
  { key: 'vchasno_edo', group: 'papers', Card: VchasnoEdoCard },
  { key: 'site_key', group: 'papers', Card: SiteApiKeyCard },
  { key: 'mono', group: 'money', Card: MonobankStatementCard },
  { key: 'novapay', group: 'money', Card: NovaPayCard },
  { key: 'mono_acquire', group: 'money', Card: MonoAcquiringCard },
  { key: 'liqpay', group: 'money', Card: LiqPayCard },
  contactCard('olx', 'social'),
  contactCard('instagram', 'social'),
]
