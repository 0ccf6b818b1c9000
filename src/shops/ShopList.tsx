import { Check, Circle, Plus, Store, Trash2, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { getActiveShopId, storeActiveShop } from '@/core/api/browserSession'
import { type ApiError, errorText, isRefusal } from '@/core/api/failures'
import { leavePage } from '@/core/leavePage'
import { channelsOfShop, type ShopRecord } from '@/core/shop'
import { shortFop } from '@/core/shopNames'
import { readText } from '@/core/storage'
import { CONNECTED_KEYS, type ConnectedKey, channelLabel } from '@/core/vocab/channels'
import { Button, buttonClass } from '@/ui_kit/Button'
import { LoadFailed } from '@/ui_kit/Loaded'
import { deleteShop, lostWith } from './shopsData'
import './ShopList.css'

interface Props {
  /** Absent until the first answer. */
  shops: readonly ShopRecord[] | undefined
  error: ApiError | undefined
  onRetry: () => void
  /** null: a new shop. */
  onEdit: (shop: ShopRecord | null) => void
  onAdd: () => void
}

export function ShopList({ shops, error, onRetry, onEdit, onAdd }: Props) {
  const rows = shops ?? []
  return (
    <>
      <div className="shops-head">
        <h3>Магазини {shops && <span className="glass-pill">{rows.length}</span>}</h3>
        <Button icon={Plus} size="lg" onClick={onAdd}>
          Додати ФОП
        </Button>
      </div>
      {!shops && error && <LoadFailed title="Не вдалося прочитати магазини" error={error} onRetry={onRetry} />}
      {!shops && !error && <div className="ov-skel shops-waiting" />}
      {shops?.length === 0 && <FirstShop onStart={() => onEdit(null)} />}
      <ul className="shops-grid">
        {rows.map((shop) => (
          <ShopCard key={shop.id} shop={shop} onEdit={() => onEdit(shop)} />
        ))}
      </ul>
    </>
  )
}

function FirstShop({ onStart }: { onStart: () => void }) {
  return (
    <button type="button" className="shops-first" onClick={onStart}>
      <Store size={30} strokeWidth={1.6} />
      <b>Додай свій перший ФОП</b>
      <span>Підключи Prom, Розетку і Нову Пошту — і почнемо тягнути замовлення, товари та аналітику.</span>
      <span className={buttonClass({ size: 'lg', kind: 'primary' })}>Почати</span>
    </button>
  )
}

function ShopCard({ shop, onEdit }: { shop: ShopRecord; onEdit: () => void }) {
  const [isDeleting, setDeleting] = useState(false)
  const remove = async () => {
    const question = 'Видалити цей магазин разом з усіма його товарами / замовленнями / історією синку?'
    setDeleting(true)
    try {
      const lost = await lostWith(shop.id)
      const losses =
        lost.length > 0 && `Назавжди зникнуть: ${lost.join(', ')}. Щоб зберегти їх, лише відключіть маркетплейси.`
      if (!confirm([`${question}\n${shop.name}`, losses].filter(Boolean).join('\n\n'))) return
      await deleteShop(shop.id)
      // Every request would go on naming a shop that is gone, here or after the next load.
      if ([getActiveShopId(), readText('kordyx_active_shop_id')].includes(String(shop.id))) {
        storeActiveShop('')
        leavePage()
      }
    } catch (problem) {
      alert(failureText(problem))
    } finally {
      setDeleting(false)
    }
  }
  const { ended_keys: ended = [] } = shop
  const chips = shownChannels(shop).map((key): [string, boolean] => [channelLabel(key), shop[`has_${key}`]])
  chips.push(['Нова Пошта', shop.has_np])
  // A bank stands there only when it needs a new key.
  const banks = ended.filter((name) => !chips.some(([label]) => label === name)).map((name) => [name, true] as const)
  return (
    <li className="shops-card" data-busy={isDeleting || undefined}>
      <span className="shops-icon">
        <Store size={19} strokeWidth={1.8} />
      </span>
      <div className="shops-name">
        <b title={shop.name}>{shortFop(shop.name)}</b>
        <p>
          {shop.currency} ·{' '}
          <span data-on={shop.is_active || undefined}>{shop.is_active ? 'Активний' : 'Вимкнено'}</span>
        </p>
      </div>
      <button type="button" className="shops-edit" aria-label={`Редагувати ${shop.name}`} onClick={onEdit}>
        Редагувати
      </button>
      <button
        type="button"
        className="shops-delete"
        title="Видалити ФОП"
        aria-label={`Видалити ФОП ${shop.name}`}
        disabled={isDeleting}
        onClick={remove}
      >
        <Trash2 size={15} />
      </button>
      <div className="shops-chips">
        {[...chips, ...banks].map(([label, isOn]) => (
          <Chip key={label} label={label} isOn={isOn} isEnded={ended.includes(label)} />
        ))}
      </div>
    </li>
  )
}

const isMain = (key: ConnectedKey) => key === 'prom' || key === 'rozetka'
/** Whoever sells elsewhere alone is not reminded of Prom and Rozetka. */
function shownChannels(shop: ShopRecord) {
  const connected = channelsOfShop(shop)
  return connected.length > 0 && !connected.some(isMain)
    ? connected
    : CONNECTED_KEYS.filter((key) => isMain(key) || connected.includes(key))
}

function failureText(problem: unknown): string {
  return isRefusal(problem)
    ? `Не вдалось видалити: ${problem.detail.replace(/^HTTP /, '')}`
    : `Помилка мережі: ${errorText(problem)}`
}

function Chip({ label, isOn, isEnded }: { label: string; isOn: boolean; isEnded: boolean }) {
  if (isEnded)
    return (
      <span className="glass-pill warn">
        <TriangleAlert size={12} strokeWidth={2.4} />
        {label}: ключ не діє
      </span>
    )
  return (
    <span className="glass-pill" data-on={isOn || undefined}>
      {isOn ? <Check size={12} strokeWidth={2.8} /> : <Circle size={11} strokeWidth={2} />}
      {label}
      <span className="kx-by-ear">{isOn ? 'підключено' : 'не підключено'}</span>
    </span>
  )
}
