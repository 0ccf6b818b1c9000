import { CalendarDays, FilterX, Plug, RefreshCw, Search, ShoppingBag } from 'lucide-react'
import type { ComponentProps } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { sendEvent } from '@/core/events'
import { canDo } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import type { OrdersEmptyProps } from '../screenParts'

const State = (props: ComponentProps<typeof EmptyState>) => <EmptyState role="status" {...props} />

export default function OrdersEmptyState({ kind, periodAll, onReset, onEverywhere, onAllTime }: OrdersEmptyProps) {
  if (kind === 'filter')
    return (
      <State
        icon={FilterX}
        title="Фільтр нічого не знайшов"
        text={`За обраними фільтрами чи пошуком замовлень немає. Скиньте їх — і побачите весь список.${
          getActiveShopId() ? ' Замовлення інших ФОПів побачите, вибравши «Усі ФОПи разом».' : ''
        }`}
      >
        {onEverywhere && (
          <Button size="lg" kind="primary" icon={Search} onClick={onEverywhere}>
            Шукати в усіх замовленнях
          </Button>
        )}
        <Button size="lg" icon={FilterX} onClick={onReset}>
          Скинути фільтри
        </Button>
      </State>
    )
  if (kind === 'sync')
    return (
      <State
        icon={RefreshCw}
        isBusy
        title="Ще синхронізуємо"
        text="Тягнемо замовлення з майданчика — перші зʼявляться за хвилину-дві, сторінка оновиться сама."
      />
    )
  return (
    <State
      icon={ShoppingBag}
      title={periodAll ? 'Замовлень поки немає' : 'За цей період замовлень немає'}
      text={
        periodAll
          ? 'Нові замовлення зʼявляться тут самі. Перевірте, чи підключено майданчик.'
          : 'Спробуйте більший період — або перевірте, чи підключено майданчик.'
      }
    >
      {!periodAll && (
        <Button size="lg" icon={CalendarDays} onClick={onAllTime}>
          Показати за весь час
        </Button>
      )}
      {canDo('settings') && (
        <Button size="lg" icon={Plug} onClick={() => sendEvent('open-settings', { section: 'shops' })}>
          Підключення
        </Button>
      )}
    </State>
  )
}
