import { useState } from 'react'
import { useDebounced } from '@/core/useDebounced'
import { BottomSheet } from '../BottomSheet'
import { GlassButton, SearchField, StateNote, Waiting } from '../controls'
import { mobileFormatMoney } from '../format'
import { Caption, tap } from '../screen_kit/pieces'
import { useBuyerPages } from './useBuyerPages'
import './buyers.css'

interface Props {
  hideMoney: boolean
  onOpen: (phone: string) => void
  onClose: () => void
}

export function CustomersSheet({ hideMoney, onOpen, onClose }: Props) {
  const [typed, setTyped] = useState('')
  const query = useDebounced(typed.trim(), 300)
  const { list, failure, isLoadingMore, loadMore, retry } = useBuyerPages(query)
  const left = list ? list.total - list.items.length : 0
  return (
    <BottomSheet title="Покупці" actions={list && <span data-ink="muted">{list.total}</span>} isTall onClose={onClose}>
      <div className="pw-pinned">
        <SearchField placeholder="Імʼя, телефон або email" value={typed} onChange={setTyped} />
      </div>
      <div className="ph-stack">
        {!list && <Waiting error={failure} onRetry={retry} />}
        {list?.items.length === 0 && <StateNote>{query ? 'Нікого не знайдено' : 'Покупців ще нема'}</StateNote>}
        {list?.items.map(({ id, name, phone, email, total_orders, total_spent_uah }) => (
          <button key={id} type="button" className="ph-row" disabled={!phone} onClick={tap(() => onOpen(phone))}>
            <Caption title={name || phone || 'Без імені'}>{phone || email}</Caption>
            <span className="pw-figure">
              {!hideMoney && total_spent_uah !== undefined && (
                <b className="pw-sum">{mobileFormatMoney(total_spent_uah)}</b>
              )}
              <small data-ink={total_orders > 1 ? 'green' : undefined}>{total_orders} замовл.</small>
            </span>
          </button>
        ))}
        {left > 0 && (
          <GlassButton isBusy={isLoadingMore} busyLabel="Завантажую…" onClick={loadMore}>
            Показати ще ({left})
          </GlassButton>
        )}
      </div>
    </BottomSheet>
  )
}
