/*
 * Sets up the shared site form for a WooCommerce shop, with the store URL, the consumer key and
 * the consumer secret. The values arrive from SiteCard by position and are renamed here to the
 * fields that connectWooCommerce takes. Unlike a plain pair of keys, each of these has a known
 * prefix, which serves both as a hint in the placeholder and for checking what was typed.
 */
import { KEY_PREFIXES } from '@/core/outside'
import type { ShopCardProps } from '../cards'
import { foreignKeyText } from '../credentials'
import { connectWooCommerce, disconnectWooCommerce } from '../shopsData'
import { SiteCard } from './SiteCard'

const { wooKey, wooSecret } = KEY_PREFIXES

export function WooCommerceCard({ shop, onChanged }: ShopCardProps) {
  return (
    <SiteCard
      shop={shop}
      brand="woocommerce"
      title="WooCommerce"
      subtitle="REST API ключі — замовлення + статуси"
      isConnected={shop.has_woocommerce}
      addressOf={({ woo_store_url }) => woo_store_url}
      storedText="Ключі збережено"
      addressLabel="Store URL"
      first={{
        label: 'Consumer Key',
        placeholder: shop.has_woocommerce
          ? `${wooKey}… новий ключ`
          : `${wooKey}… з WooCommerce → Settings → Advanced → REST API`,
        // Each field is checked against its own prefix, so the two checks must not be swapped. A
        // null result means there is nothing to show.
        problem: (text) => foreignKeyText(text, wooKey),
      }}
      second={{
        label: 'Consumer Secret',
        placeholder: shop.has_woocommerce
          ? `${wooSecret}… новий ключ`
          : `${wooSecret}… з WooCommerce → Settings → Advanced → REST API`,
        problem: (text) => foreignKeyText(text, wooSecret),
      }}
      note="Кабінет WooCommerce → WooCommerce → Settings → Advanced → REST API → Add key (права Read/Write). Синхронізуються замовлення і статуси."
      busyLabel="Зберігаю…"
      otherwise="Не вдалось підключити — перевір URL і ключі"
      confirmText="Відключити WooCommerce?"
      connect={(store_url, consumer_key, consumer_secret) =>
        connectWooCommerce(shop.id, { store_url, consumer_key, consumer_secret })
      }
      disconnect={() => disconnectWooCommerce(shop.id)}
      onChanged={onChanged}
    />
  )
}
