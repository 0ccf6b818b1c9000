import { Barcode } from 'lucide-react'
import { type CSSProperties, type MouseEvent, memo } from 'react'
import { askFirst } from '@/core/askFirst'
import { sendEvent } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { KXCheck } from '@/ui_kit/KXCheck'
import { Pill } from '@/ui_kit/Pill'
import { Thumb } from '@/ui_kit/Thumb'
import { type KitParts, partsText, writeOffQuestion } from '../kits'
import { type MasterStockRecord, ownQty } from '../stock'
import { listedChannels } from '../stockList'
import { parseVariantLabel } from '../variantLabel'
import { DaysOfStock, StockCost, StockPriceCell, StockShopsCell, StockValue } from './rowCells'
import { OnOrderToggle, PriceListMark, SkuChip, StockExpiryPill } from './rowMarks'
import { StockQtyStepper } from './StockQtyStepper'
import type { RowActions } from './useRowActions'
import './row.css'

const stockRowDetails = loadable(() => import('../details/StockRowDetails'))

interface Props {
  it: MasterStockRecord
  /** It is no longer in the list and only keeps its place: what is known of it may be old. */
  hasLeft: boolean
  isMobile: boolean
  displayName: string
  expanded: boolean
  inTransit: number
  /** What it is made of, where it is a set. */
  kit: KitParts | undefined
  dropSelected: boolean
  actions: RowActions
  onToggle: (sku: string) => void
  /** Without it the row has no tick box. */
  onToggleDropSelect: (sku: string, name: string) => void
}

/** Every answer brings all rows as new objects, most of them as they were. */
const isSameRow = ({ it: before, ...propsBefore }: Props, { it: after, ...propsAfter }: Props) =>
  Object.entries(propsAfter).every(([name, value]) => Reflect.get(propsBefore, name) === value) &&
  (before === after || JSON.stringify(before) === JSON.stringify(after))

export const StockRowView = memo(function StockRowView(props: Props) {
  const { it, hasLeft, isMobile, displayName, expanded, dropSelected, actions, onToggle, onToggleDropSelect } = props

  function handleClick({ target }: MouseEvent) {
    const isOnControl = target instanceof Element && target.closest('button, input, label')
    if (!isOnControl && !getSelection()?.toString()) onToggle(it.sku)
  }
  return (
    <li className="stock-row" data-expanded={expanded || undefined} data-left={hasLeft || undefined}>
      {/* biome-ignore lint/a11y: for the keyboard, the row's name is the button that does the same */}
      <div className={`kx-mrow ${isMobile ? 'stock-row-narrow' : 'stock-columns'}`} onClick={handleClick}>
        <KXCheck
          title="Додати до списку для дропшипінг-посилання"
          checked={dropSelected}
          onChange={() => onToggleDropSelect(it.sku, displayName)}
        />
        <Thumb url={it.image_url} size={48} />
        {isMobile ? <StockRowMobile {...props} /> : <StockRowDesktop {...props} />}
      </div>
      {expanded && !hasLeft && (
        <LazyPart part={stockRowDetails} sku={it.sku} variations={it.variations} onOpen={actions.open} />
      )}
    </li>
  )
}, isSameRow)

function StockRowDesktop(props: Props) {
  const { it, displayName, actions } = props
  return (
    <>
      <div className="stock-goods">
        <Name {...props} />
        <div className="stock-marks">
          <SkuChip sku={it.sku} />
          <KitMark kit={props.kit} />
          <StockExpiryPill it={it} />
          <BarcodeButton sku={it.sku} name={displayName} hasLabel />
          {listedChannels(it).map(({ label, color }) => (
            <Pill key={label} color={color}>
              {label}
            </Pill>
          ))}
          {it.is_dead && <Pill tone="negative">мертвий</Pill>}
          {it.is_low && !it.is_dead && <Pill tone="warning">закінчується</Pill>}
          <OnOrderToggle it={it} />
          <PriceListMark it={it} />
        </div>
      </div>
      <Stepper {...props} />
      <div className="stock-money">
        <StockValue it={it} />
        <StockCost it={it} onSetCost={actions.setStockCost} showsAverage />
        <StockPriceCell it={it} onOpen={() => actions.open({ kind: 'price', row: it })} />
      </div>
      <DaysOfStock it={it} />
      <StockShopsCell it={it} />
    </>
  )
}

function StockRowMobile(props: Props) {
  const { it, displayName, actions } = props
  return (
    <>
      <div className="stock-goods">
        <Name {...props} />
        <div className="stock-marks">
          <SkuChip sku={it.sku} />
          <KitMark kit={props.kit} />
          <StockExpiryPill it={it} />
          <OnOrderToggle it={it} />
          <PriceListMark it={it} />
          <BarcodeButton sku={it.sku} name={displayName || '—'} />
          <span className="stock-channels">
            {listedChannels(it).map(({ label, color }) => (
              <span key={label} className="stk-channel" style={{ '--channel': color } as CSSProperties}>
                · {label}
              </span>
            ))}
          </span>
        </div>
      </div>
      <div className="stock-row-foot">
        <div className="stock-money">
          <StockPriceCell it={it} onOpen={() => actions.open({ kind: 'price', row: it })} />
          <StockCost it={it} onSetCost={actions.setStockCost} />
        </div>
        <Stepper {...props} />
      </div>
    </>
  )
}

function Name({ it, displayName, expanded, onToggle }: Props) {
  const variant = parseVariantLabel(displayName)
  return (
    <div className="stock-name">
      <button type="button" title={displayName} aria-expanded={expanded} onClick={() => onToggle(it.sku)}>
        <span>{displayName || '—'}</span>
      </button>
      {variant && <Pill>{variant}</Pill>}
    </div>
  )
}

const KitMark = ({ kit }: Pick<Props, 'kit'>) => kit && <Pill title={`Складається з: ${partsText(kit)}`}>комплект</Pill>

const Stepper = ({ it, displayName: name, inTransit, kit, actions }: Props) => (
  <StockQtyStepper
    sku={it.sku}
    value={it.qty}
    own={ownQty(it)}
    planeCount={inTransit}
    toSend={it.to_send_qty ?? 0}
    isKit={kit !== undefined}
    counting={actions.counting}
    onSetShelf={(count, seen) => actions.setShelfQty(it.sku, count, it.to_send_qty ?? 0, seen)}
    onSet={(qty, seen) => actions.setFreeQty(it.sku, qty, seen)}
    onMinus={async () => {
      if (!kit || (await askFirst(writeOffQuestion(it.sku, kit)))) void actions.adjustStockQty(it.sku, -1)
    }}
    onPlus={() => actions.open({ kind: 'batch', row: it, name })}
    onPlane={() => actions.open({ kind: 'incoming', prefill: { sku: it.sku, name } })}
  />
)

const BarcodeButton = ({ sku, name, hasLabel }: { sku: string; name: string; hasLabel?: boolean }) => (
  <button
    type="button"
    className="stk-quiet"
    title="Друк штрих-коду"
    aria-label={hasLabel ? undefined : 'Друк штрих-коду'}
    onClick={() => sendEvent('print-barcode', { sku, name })}
  >
    <Barcode size={13} aria-hidden="true" />
    {hasLabel && 'Штрих-код'}
  </button>
)
