/*
 * Shows the logo of a service on a rounded tile, alone or as a pair of two overlapping services. A
 * brand key is looked up in one table of pictures; a key that isn't there gives an accent tile
 * with the caller's icon, or an empty one. The pair works out its sizes from one number and draws
 * each half through the single logo.
 */
import type { ComponentType } from 'react'
import type { ConnectedKey } from '@/core/vocab/channels'
import './brands.css'

type IconType = ComponentType<{ size?: number; strokeWidth?: number }>
interface Logo {
  src: string
  alt: string
  /** A picture with its own ground, or a mark that stands on a white plate. */
  kind: 'fill' | 'plate'
  /** Share of the plate left free on each side. */
  pad?: number
}

const fill = (file: string, alt: string): Logo => ({ src: `/brands/${file}.svg`, alt, kind: 'fill' })
const plate = (file: string, alt: string, pad: number): Logo => ({
  src: `/brands/${file}.svg`,
  alt,
  kind: 'plate',
  pad,
})

/**
 * `satisfies` checks that each `ConnectedKey` has a logo, yet keeps the exact keys, from which
 * `BrandKey` is derived. A new connected key without an entry here fails to compile.
 */
export const BRAND_LOGOS = {
  prom: plate('prom', 'Prom.ua', 0.2),
  rozetka: plate('rozetka', 'Rozetka', 0.12),
  epicentr: plate('epicentr', 'Епіцентр', 0.14),
  kasta: fill('kasta', 'Kasta'),
  woocommerce: plate('woocommerce', 'WooCommerce', 0.12),
  magento: plate('magento', 'Magento', 0.2),
  horoshop: fill('horoshop', 'Horoshop'),
  'rozetka-delivery': fill('rozetka-delivery', 'ROZETKA Delivery'),
  'nova-poshta': fill('nova-poshta', 'Нова Пошта'),
  ukrposhta: plate('ukrposhta', 'Укрпошта', 0.16),
  meest: plate('meest', 'Meest', 0.16),
  telegram: plate('telegram', 'Telegram', 0.12),
  viber: plate('viber', 'Viber', 0.12),
  echat: plate('echat', 'E-chat', 0.12),
  whatsapp: fill('whatsapp', 'WhatsApp'),
  tiktok: fill('tiktok', 'TikTok'),
  binotel: fill('binotel', 'Binotel'),
  streamtele: plate('streamtele', 'Stream Telecom', 0.12),
  turbosms: plate('turbosms', 'TurboSMS', 0.08),
  'sms-fly': plate('sms-fly', 'SMS-fly', 0.1),
  checkbox: fill('checkbox', 'Checkbox'),
  vchasno: plate('vchasno', 'Вчасно', 0.1),
  'vchasno-kasa': fill('vchasno-kasa', 'Вчасно.Каса'),
  monobank: fill('monobank', 'monobank'),
  novapay: fill('novapay', 'NovaPay'),
  liqpay: fill('liqpay', 'LiqPay'),
  olx: fill('olx', 'OLX'),
  instagram: fill('instagram', 'Instagram'),
} satisfies Record<string, Logo> & Record<ConnectedKey, Logo>
type BrandKey = keyof typeof BRAND_LOGOS

/**
 * `hasOwn` keeps inherited names out: 'toString' gives null here, where a bare lookup would return
 * a function.
 */
const logoOf = (brand: string | null | undefined): Logo | null =>
  brand && Object.hasOwn(BRAND_LOGOS, brand) ? BRAND_LOGOS[brand as BrandKey] : null

interface LogoProps {
  /**
   * `string & {}` lets any string through while editors still suggest the known keys; a plain
   * `string` would swallow them.
   */
  brand?: BrandKey | (string & {}) | null
  icon?: IconType | null
  size: number
  radius: number
}

export function BrandLogo({ brand, icon: Icon, size, radius }: LogoProps) {
  const logo = logoOf(brand)
  const tile = { width: size, height: size, borderRadius: radius }
  if (!logo) {
    return (
      <span className="kx-logo kx-logo-accent" style={tile}>
        {Icon && <Icon size={Math.round(size / 2)} strokeWidth={1.75} />}
      </span>
    )
  }
  // The padding counts on both sides: 'rozetka' with 0.12 at size 40 gives 40 × 0.76 = 30.4, so a
  // picture of 30 px. A 'fill' logo covers the whole tile.
  const side = logo.kind === 'fill' ? size : Math.round(size * (1 - 2 * (logo.pad ?? 0.14)))
  return (
    <span className={`kx-logo kx-logo-${logo.kind}`} style={tile}>
      <img src={logo.src} alt={logo.alt} width={side} height={side} decoding="async" draggable={false} />
    </span>
  )
}

interface PairProps extends Omit<LogoProps, 'size' | 'radius'> {
  /** Two services, of which the second carries the first. */
  brands?: readonly string[]
  size?: number
  radius?: number
}

export function BrandLogoPair({ brand, brands, icon, size = 40, radius = Math.round(size * 0.26) }: PairProps) {
  const [first, second] = brands ?? []
  // With fewer than two services it falls back to a single logo, where `brand` goes before the
  // first of `brands`.
  if (!second) return <BrandLogo brand={brand ?? first} icon={icon} size={size} radius={radius} />
  // At size 40 the first logo is 26 px with corners of 7; the second is 22 px with corners of 6,
  // inside a wrapper rounded by 9.
  const side = Math.round(size * 0.66)
  const corner = Math.round(side * 0.28)
  return (
    <span className="kx-logo-pair" style={{ width: size, height: size }}>
      <BrandLogo brand={first} size={side} radius={corner} />
      <span className="kx-logo-second" style={{ borderRadius: corner + 2 }}>
        <BrandLogo brand={second} size={side - 4} radius={corner - 1} />
      </span>
    </span>
  )
}
