import { errorText } from '@/core/api/failures'
import { dotted } from '@/core/format'
import { canDo } from '@/core/rights'
import type { ShopRecord } from '@/core/shop'
import { Note } from '@/ui_kit/Note'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { ShopCardLink } from '@/ui_kit/ShopCardLink'
import type { useRzdSettings } from '../waybillData'
import { senderOf } from './form'

interface Props {
  /** Whose token is missing, if one is. */
  tokenlessShop: ShopRecord | undefined
  settings: ReturnType<typeof useRzdSettings>
}
/** Who sends, as Rozetka's cabinet has it. */
export function Sender({ tokenlessShop, settings }: Props) {
  const sender = senderOf(settings.data)
  if (tokenlessShop)
    return (
      <Note tone="warning">
        <b>Спершу потрібен токен ROZETKA Delivery.</b> Він окремий, не той, що для замовлень.{' '}
        {canDo('settings') ? (
          <ShopCardLink focus="rz_delivery" shopId={tokenlessShop.id}>
            Додати токен →
          </ShopCardLink>
        ) : (
          'Його додає той, хто має право змінювати налаштування: ФОП → картка «ROZETKA Delivery».'
        )}
      </Note>
    )
  if (settings.error && !settings.data)
    return (
      <ReadProblem tone="warning" onRetry={settings.mutate}>
        Не вдалось підтягнути відправника ({errorText(settings.error).slice(0, 140)}). Backend або токен не налаштовані
        — створення TTN все одно спробуй, сервер сам відмовить з конкретною причиною.
      </ReadProblem>
    )
  if (sender)
    return (
      <div className="rzd-box">
        <span>
          <small>Відправник</small>
          <b>{sender.name}</b>
          <small>{dotted(sender.city, sender.address)}</small>
        </span>
      </div>
    )
  if (!settings.data)
    return (
      <div className="rzd-box">
        <span>
          <small>Завантажую налаштування відправника…</small>
          {/* The place of his name and address: the ticks below must not move away from under the pointer. */}
          <b>&nbsp;</b>
          <small>&nbsp;</small>
        </span>
      </div>
    )
  if (settings.data.success) return null
  return (
    <Note tone="warning">
      Не знайдено передзаповнення відправника. Зайди у Rozetka cabinet → Доставка → ROZETKA Delivery → Налаштування і
      збережи відправника один раз.
    </Note>
  )
}
