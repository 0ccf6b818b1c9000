/*
 * Sets up the shared site form for a Magento shop: its texts, how the stored address is read from
 * the shop, and the two calls that connect and disconnect it. SiteCard hands over address, first
 * key and second key in that order, and they go on as url, api_user and api_key. No state is held
 * here.
 */
import type { ShopCardProps } from '../cards'
import { connectMagento, disconnectMagento } from '../shopsData'
import { SiteCard } from './SiteCard'

export function MagentoCard({ shop, onChanged }: ShopCardProps) {
  // Also picks the placeholders: the form starts with empty key fields even when connected, so
  // they then ask for the keys again.
  const isConnected = shop.has_magento
  return (
    <SiteCard
      shop={shop}
      brand="magento"
      title="Magento"
      subtitle="Magento 1 — замовлення, товари, залишки"
      isConnected={isConnected}
      addressOf={({ magento_url }) => magento_url}
      storedText="Ключ збережено"
      addressLabel="Адреса сайту"
      first={{
        label: 'API-користувач',
        placeholder: isConnected ? 'вставити заново' : 'User Name з Web Services → Users',
      }}
      second={{
        label: 'API-ключ',
        placeholder: isConnected ? 'вставити новий ключ' : 'API Key цього користувача',
      }}
      note="Magento → System → Web Services → SOAP/XML-RPC — Users: створіть користувача з роллю, що має доступ до замовлень, товарів і складу. Замовлення приходять у Kordyx, залишки складу йдуть на сайт за артикулом."
      busyLabel="Перевіряю…"
      otherwise="Не вдалось підключити — перевір адресу і ключ"
      confirmText="Відключити Magento?"
      connect={(url, api_user, api_key) => connectMagento(shop.id, { url, api_user, api_key })}
      disconnect={() => disconnectMagento(shop.id)}
      onChanged={onChanged}
    />
  )
}
