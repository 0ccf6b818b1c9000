/*
 * Lets a person choose a preset for the order card, reorder its blocks, set how each is shown, and
 * reset the result or make it the team's default. The store is spread into the body and the
 * footer, and the layout on screen always comes from it. Each edit works out a whole new layout
 * and hands it to `setLayout`, which shows it at once and saves it after a short delay, so there
 * is no save button. Only the footer keeps state of its own, for the outcome of the team save.
 */
import { ArrowDown, ArrowUp, GripVertical, LayoutList } from 'lucide-react'
import { type PointerEvent, useState } from 'react'
import { offerBack } from '@/core/api/offerBack'
import { useWrite } from '@/core/api/useWrite'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useDragOrder } from '@/ui_kit/useDragOrder'
import { profitHidden } from '../card/finance'
import {
  BLOCK_VISIBILITY_OPTIONS,
  type CardLayout,
  moveOrderCardBlock,
  ORDER_CARD_BLOCK_TITLES,
  ORDER_CARD_PRESETS,
  type OrderCardBlock,
  orderCardBlockVisibility,
  orderCardPresetOf,
  setOrderCardBlockVisibility,
} from './layout'
import type { OrderCardLayoutStore } from './useOrderCardLayout'
import './OrderCardLayoutDialog.css'

interface Props {
  open: boolean
  store: OrderCardLayoutStore
  onClose: () => void
}

/** Which blocks the order card has, and in which order. */
export default function OrderCardLayoutDialog({ open, store, onClose }: Props) {
  return (
    <ThemedPortal>
      <LiquidGlassModal open={open} onClose={onClose} maxWidth={560}>
        <LGHeader
          icon={LayoutList}
          title="Налаштувати картку"
          subtitle={
            store.source === 'team'
              ? 'Зараз діє типовий вигляд команди. Зміни збережуться лише для вас.'
              : 'Порядок і вигляд блоків картки замовлення. Зберігається само, лише для вашого входу.'
          }
          onClose={onClose}
        />
        <div className="olay">
          <Blocks {...store} />
        </div>
        <Footer {...store} />
      </LiquidGlassModal>
    </ThemedPortal>
  )
}

/**
 * These are no part of `layout.order`. They are drawn outside the `ul` that the drag hook holds,
 * so they can be neither dragged nor counted as a place to drop.
 */
const FIXED = ['Шапка', 'Підсумок і ТТН', 'Наступний крок']

function Blocks({ layout, setLayout }: OrderCardLayoutStore) {
  // Dragging yields only a new order; the spread keeps the hidden and collapsed lists as they
  // were.
  const { list, dragged, handlePress } = useDragOrder(layout.order, (order) => setLayout({ ...layout, order }))
  return (
    <>
      <h3>Набори</h3>
      <GlassSeg
        size="sm"
        ariaLabel="Набори"
        options={ORDER_CARD_PRESETS.map(({ key, label }) => [key, label] as const)}
        value={orderCardPresetOf(layout)}
        onChange={(key) => {
          // A preset replaces the order and both visibility lists together. Its arrays are shared
          // constants, which is harmless here because `setLayout` normalizes the layout into new
          // arrays.
          const preset = ORDER_CARD_PRESETS.find((one) => one.key === key)
          if (preset) setLayout(preset.layout)
        }}
      />
      <h3>Блоки</h3>
      {FIXED.map((title) => (
        <div key={title} className="olay-row" data-fixed>
          <span>{title}</span>
          <small>завжди зверху</small>
        </div>
      ))}
      <ul ref={list}>
        {layout.order.map((block) => (
          <CardSectionRow
            key={block}
            block={block}
            layout={layout}
            isDragged={block === dragged}
            onChange={setLayout}
            onGrab={(event) => handlePress(block, event)}
          />
        ))}
      </ul>
      <p>
        Сховані блоки можна показати для одного замовлення рядком «Приховано» внизу картки. Примітку покупця,
        непривʼязані товари й «Очікує оплати» видно завжди.
      </p>
    </>
  )
}

interface RowProps {
  block: OrderCardBlock
  /**
   * The whole layout, not just this block's part: the row has to know whether it stands first or
   * last, and it returns a complete layout with its one change made.
   */
  layout: CardLayout
  isDragged: boolean
  onChange: (layout: CardLayout) => void
  onGrab: (event: PointerEvent<HTMLElement>) => void
}
function CardSectionRow({ block, layout, isDragged, onChange, onGrab }: RowProps) {
  // On a phone two arrow buttons take the place of the grip; elsewhere the grip takes both the
  // pointer and the arrow keys.
  const isPhone = useIsMobile()
  // A role that may not see profit still gets the finance row and can move it, but has no
  // visibility choice for it. The block keeps its place in the layout either way.
  const isClosed = block === 'finance' && profitHidden()
  // At either end `moveOrderCardBlock` gives back the layout it got, so the keyboard path needs no
  // check for the first or last row.
  const step = (by: -1 | 1) => onChange(moveOrderCardBlock(layout, block, by))
  return (
    <li className="olay-row" data-dragged={isDragged || undefined} data-closed={isClosed || undefined}>
      {isPhone ? (
        <>
          <button type="button" aria-label="Вище" disabled={layout.order[0] === block} onClick={() => step(-1)}>
            <ArrowUp size={15} aria-hidden="true" />
          </button>
          <button type="button" aria-label="Нижче" disabled={layout.order.at(-1) === block} onClick={() => step(1)}>
            <ArrowDown size={15} aria-hidden="true" />
          </button>
        </>
      ) : (
        <button
          type="button"
          className="olay-grip"
          title="Перетягніть, щоб змінити порядок"
          aria-label="Перетягнути"
          onPointerDown={onGrab}
          onKeyDown={(event) => {
            const by = event.key === 'ArrowUp' ? -1 : event.key === 'ArrowDown' ? 1 : null
            // Both steps, -1 and 1, are truthy, so this lets through just the two arrows. Other
            // keys, such as Tab, keep their usual effect.
            if (!by) return
            // Otherwise the arrow would also scroll the dialog while it moves the block.
            event.preventDefault()
            step(by)
          }}
        >
          <GripVertical size={15} aria-hidden="true" />
        </button>
      )}
      <span>
        {ORDER_CARD_BLOCK_TITLES[block]}
        {isClosed && <small>Фінанси закриті для вашої ролі</small>}
      </span>
      {!isClosed && (
        <GlassSeg
          size="sm"
          ariaLabel={ORDER_CARD_BLOCK_TITLES[block]}
          options={BLOCK_VISIBILITY_OPTIONS}
          value={orderCardBlockVisibility(layout, block)}
          onChange={(visibility) => onChange(setOrderCardBlockVisibility(layout, block, visibility))}
        />
      )}
    </li>
  )
}

function Footer({ layout, source, canSetTeam, setLayout, reset, setTeam }: OrderCardLayoutStore) {
  // Covers the team save alone. Personal changes are saved by the store, which reports its own
  // failures with a toast.
  const { isBusy: isSaving, error, write, forgetFailure } = useWrite()
  const [isTeamSaved, setTeamSaved] = useState(false)
  const saved = isTeamSaved && {
    ok: true,
    text: 'Цей вигляд тепер типовий для команди. Хто вже налаштував свій — бачить свій.',
  }
  // A failure comes before the confirmation, and with neither of them this is false and no message
  // is drawn.
  const message = error ? { ok: false, text: error } : saved

  async function handleTeam() {
    // The earlier confirmation goes away first, so it does not stand there while a new save is
    // running or after that one fails.
    setTeamSaved(false)
    // What goes to the team is the layout on screen, which may be this person's own arrangement.
    // The flag becomes true only if the write succeeded.
    setTeamSaved(await write(() => setTeam(layout)))
  }
  return (
    <footer className="olay-foot">
      {message && (
        <p role={message.ok ? 'status' : 'alert'} data-ok={message.ok || undefined}>
          {message.text}
        </p>
      )}
      <Button
        disabled={source !== 'mine'}
        onClick={() => {
          // Both messages speak of an earlier team save and would be misleading beside a reset, so
          // they are cleared before it. The button works only while `source` is 'mine', since only
          // a personal layout can be dropped.
          setTeamSaved(false)
          forgetFailure()
          reset()
          // `layout` is the one from the render in which the button was pressed, so it still holds
          // the arrangement from before the reset. Taking the reset back sends it through
          // `setLayout`, which shows it and saves it anew.
          offerBack({ done: 'Вигляд картки скинуто', back: () => setLayout(layout) })
        }}
      >
        Скинути до стандарту
      </Button>
      {canSetTeam && (
        <Button
          isBusy={isSaving}
          busyLabel="Зберігаю…"
          title="Співробітники бачитимуть цей вигляд, поки не налаштують свій"
          onClick={handleTeam}
        >
          Зробити типовим для команди
        </Button>
      )}
    </footer>
  )
}
