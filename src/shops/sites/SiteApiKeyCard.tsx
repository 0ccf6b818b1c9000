/*
 * Lets a seller issue, copy, reissue and remove the key with which their own site calls the
 * external API. The outer card takes its connected state from the shop's has_api_key, while the
 * inner part shows a local key that starts from api_key. Issuing and removing both wait for the
 * server first, then change the local key, then call onChanged.
 */
import { CodeXml } from 'lucide-react'
import { useFollowed } from '@/core/useFollowed'
import { CopyButton } from '@/ui_kit/CopyButton'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { ActionButton, DisconnectButton, useCardWrite } from '../cardWrite'
import { issueSiteKey, removeSiteKey } from '../shopsData'

export function SiteApiKeyCard({ shop, onChanged }: ShopCardProps) {
  return (
    <ConnectionCard
      icon={CodeXml}
      title="Інтеграція сайту (API)"
      subtitle="Замовлення з власного сайту / Tilda / кастом → у Kordyx"
      isConnected={shop.has_api_key}
      summary={shop.has_api_key ? 'Ключ активний' : 'Не підключено'}
      expandLabel={shop.has_api_key ? 'Налаштування' : 'Підключити'}
    >
      <SiteKey shopId={shop.id} stored={shop.api_key} onChanged={onChanged} />
    </ConnectionCard>
  )
}

function SiteKey({ shopId, stored, onChanged }: { shopId: number; stored: string | null; onChanged: () => void }) {
  // Where a new key's answer was lost, the old one is dead: it must not go on standing here.
  const [key, setKey] = useFollowed(stored)
  // One write state serves both buttons, told apart by the action name, and both layouts below
  // show its error.
  const write = useCardWrite()

  const issue = () => {
    // Only a reissue asks first, because it kills the key in use; with no key yet the request goes
    // straight out.
    if (key && !confirm('Перевипустити ключ? Старий перестане працювати.')) return
    void write.run('issue', async () => {
      const { api_key } = await issueSiteKey(shopId)
      // An answer without a key is treated as a failure: the throw skips setKey and onChanged, so
      // no empty key is put on screen.
      if (!api_key) throw new Error('Сервер не надіслав ключ — спробуйте ще раз')
      setKey(api_key)
      onChanged()
    })
  }
  // Passed to DisconnectButton without a catch of its own: if the server refuses, the rejection
  // leaves before setKey, the key stays on screen and the button gets the error.
  const remove = async () => {
    await removeSiteKey(shopId)
    setKey(null)
    onChanged()
  }
  // An empty string counts as no key, just as null does. Once remove has set null, this branch is
  // drawn again and offers nothing but issuing.
  if (!key)
    return (
      <>
        <ErrorNote error={write.error} />
        <div className="shop-actions">
          <ActionButton write={write} action="issue" label="Згенерувати API-ключ" busyLabel="…" onPress={issue} />
        </div>
      </>
    )
  // The addresses are built from location.origin, so they name the host on which the seller has
  // the app open.
  return (
    <>
      <div className="shop-key">
        <TextField label="API-ключ" isMono readOnly value={key} onChange={() => {}} />
        <CopyButton text={key} copiedLabel="✓" copiedMs={1_500} />
      </div>
      <div className="shop-note">
        <p>
          Для розробника сайту (заголовок <code>X-Api-Key: ключ</code>):
        </p>
        <p>
          Замовлення: <code>POST {location.origin}/api/external/orders</code>{' '}
          <code>{'{ external_id, customer:{name,phone}, items:[{sku,name,qty,price}], address }'}</code>
        </p>
        <p>
          Залишки: <code>GET {location.origin}/api/external/stock</code>
        </p>
        <p>
          Перевірка: <code>GET {location.origin}/api/external/ping</code>
        </p>
        <p>
          Tilda → вебхук форми на адресу замовлень. Horoshop, WooCommerce і Magento 1 цей ключ не потрібен — у них свої
          картки в ФОПі.
        </p>
      </div>
      <a href="/integration" target="_blank" rel="noreferrer">
        Документація для розробника →
      </a>
      <ErrorNote error={write.error} />
      <div className="shop-actions">
        <DisconnectButton
          write={write}
          label="Вимкнути"
          busyLabel="…"
          question="Вимкнути API-інтеграцію (видалити ключ)?"
          disconnect={remove}
        />
        <ActionButton write={write} action="issue" label="Перевипустити" busyLabel="…" look="plain" onPress={issue} />
      </div>
    </>
  )
}
