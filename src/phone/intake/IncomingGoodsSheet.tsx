import { X } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { askFirst } from '@/core/askFirst'
import { decimalComma } from '@/core/format'
import { dropIncoming, receiveIncoming } from '@/stock/incomingData'
import { articleText, type IncomingGoodsRecord, stillOnTheWay } from '@/stock/stock'
import { useIncoming } from '@/stock/stockData'
import { tellKeptCards } from '@/stock/tellKeptCards'
import { parseWhole } from '@/stock/typed'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { BottomSheet } from '../BottomSheet'
import { GlassButton, StateNote, Waiting } from '../controls'
import { haptic } from '../native'
import { Presence } from '../Presence'
import { currentPermissions } from '../permissions'
import { Caption, IconButton, Picture, RemoveButton, SmallButton, TextInput, tap } from '../screen_kit/pieces'
import { rereadGoods } from '../screen_kit/workData'
import { AddIncomingSheet } from './AddIncomingSheet'

export function IncomingGoodsSheet({ onClose }: { onClose: () => void }) {
  const { data, error, isValidating, mutate } = useIncoming()
  const [isAdding, setAdding] = useState(false)
  const [receivingId, setReceivingId] = useState<number | null>(null)
  const addButton = currentPermissions.act('stock_edit') && (
    <SmallButton data-no-drag onClick={() => setAdding(true)}>
      + Додати
    </SmallButton>
  )
  return (
    <BottomSheet title="Товар у дорозі" isTall actions={addButton} onClose={onClose}>
      <div className="ph-stack">
        {/* What was empty earlier in the day may have something by now. */}
        {data?.length === 0 && !isValidating ? (
          <StateNote>Нема товару в дорозі</StateNote>
        ) : (
          !data?.length && <Waiting error={error} onRetry={mutate} />
        )}
        {data?.map((one) => (
          <Delivery
            key={one.id}
            delivery={one}
            isReceiving={one.id === receivingId}
            // The answer to one comes while the next is being counted: that one's field stays.
            onReceiving={(isOn) => setReceivingId((now) => (isOn ? one.id : now === one.id ? null : now))}
          />
        ))}
      </div>
      <Presence>{isAdding && <AddIncomingSheet onClose={() => setAdding(false)} />}</Presence>
    </BottomSheet>
  )
}

interface DeliveryProps {
  delivery: IncomingGoodsRecord
  isReceiving: boolean
  onReceiving: (isOn: boolean) => void
}

function Delivery({ delivery, isReceiving, onReceiving }: DeliveryProps) {
  const { id, sku, name, supplier_name, unit_cost, currency } = delivery
  const remaining = stillOnTheWay(delivery)
  const isIn = remaining <= 0
  const [typed, setTyped] = useState('')
  const { write, isBusy, error } = useWrite()

  function openEditor() {
    setTyped(String(remaining))
    onReceiving(true)
  }
  async function receive() {
    const qty = Math.max(1, Math.min(remaining, parseWhole(typed) || remaining))
    if (!(await write(() => receiveIncoming(delivery, qty).then(tellKeptCards), { reread: rereadGoods }))) return
    haptic()
    onReceiving(false)
  }
  async function cancel() {
    const question = {
      title: `Прибрати з дороги ${remaining} шт «${name ?? sku}»?`,
      text: 'На склад вони не додадуться.',
      verb: 'Прибрати',
      isDanger: true,
    }
    if (!(await askFirst(question))) return
    await dropIncoming(id).then(
      () => haptic(),
      (problem) => alert(errorText(problem)),
    )
  }

  return (
    <article className="ph-card ph-stack" aria-label={name ?? sku}>
      <div className="pw-line pw-wrapping">
        <Picture src={delivery.image_url} />
        <Caption title={name}>
          {articleText(sku)}
          {supplier_name && ` · ${supplier_name}`}
        </Caption>
        <span className="pw-figure">
          <b className="pw-sum">
            {delivery.qty_received ?? 0}/{delivery.qty_ordered}
          </b>
          {unit_cost !== undefined && unit_cost > 0 && (
            <small>
              {decimalComma(unit_cost)}&nbsp;{currency === 'USD' ? '$/шт' : '₴/шт'}
            </small>
          )}
        </span>
      </div>
      {isReceiving ? (
        <div className="pw-line">
          <TextInput
            aria-label="Кількість"
            inputMode="numeric"
            autoFocus
            placeholder={String(remaining)}
            value={typed}
            onChange={setTyped}
          />
          <SmallButton disabled={isBusy} onClick={receive}>
            Гаразд
          </SmallButton>
          <IconButton label="Не оприбутковувати" onClick={() => onReceiving(false)}>
            <X size={17} />
          </IconButton>
        </div>
      ) : (
        currentPermissions.act('stock_edit') && (
          <div className="pw-line">
            {/* What has come stays until the sheet is closed: the next delivery would move up under the next tap. */}
            <GlassButton isAccent disabled={isBusy || isIn} onClick={tap(openEditor)}>
              {isIn ? 'Оприбутковано' : `Оприбуткувати (${remaining})`}
            </GlassButton>
            <RemoveButton label="Скасувати поставку" disabled={isBusy || isIn} onClick={() => write(cancel)} />
          </div>
        )
      )}
      {error && <ErrorNote>Не вдалось оприбуткувати: {error}</ErrorNote>}
    </article>
  )
}
