import { ClipboardList, Copy, Link2, Printer } from 'lucide-react'
import { useEffect, useState } from 'react'
import { byStatus, errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { copyText, copyTextAsync } from '@/core/clipboard'
import { decimalComma } from '@/core/format'
import { readText, type StorageKey, writeText } from '@/core/storage'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { Dialog } from '@/ui_kit/Dialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { byOrder } from '../byOrder'
import { notesSettled } from '../noteData'
import type { KnownOrderRef } from '../order'
import { makePickLink, readPickList, usePickLink } from '../orderData'
import {
  isActiveLink,
  PICKING_VIEWS,
  type PickLinkRecord,
  type PickListRecord,
  type PickView,
  pickedOrders,
} from '../pickList'
import { PickLinkBand } from './PickLinkBand'
import { PickListBody } from './PickListBody'
import type { NoteDraft, NoteDrafts } from './PickNoteEditor'
import { PrintLabelsButton } from './PrintLabelsButton'
import { printPickInvoices, printPickList } from './pickPrint'
import { pickText } from './pickText'
import { askToRevoke } from './revoke'
import './PickListDialog.css'

interface Props {
  orders: KnownOrderRef[]
  onClose: () => void
}

/** What goes into the parcels of the chosen orders: to print, to copy, or as a link for the storekeeper's phone. */
export default function PickListDialog({ orders, onClose }: Props) {
  const [asked] = useState(orders)
  const [list, setList] = useState<PickListRecord>()
  const [problem, setProblem] = useState('')
  const [drafts] = useState(() => byOrder<NoteDraft>())

  useEffect(() => {
    if (list || problem) return
    let isStale = false
    notesSettled()
      .then(() => readPickList(asked))
      .then(
        (answer) => isStale || setList(answer),
        (failure) => isStale || setProblem(errorText(failure, byStatus)),
      )
    return () => {
      isStale = true
    }
  }, [asked, list, problem])

  const isWriting = () => list?.by_order.some(({ id, note }) => (drafts.get(id)?.text ?? note) !== note)
  const counts =
    list &&
    `Замовлень: ${list.orders} · товарів: ${list.items.length} · усього одиниць: ${decimalComma(list.total_qty)}`

  return (
    <Dialog
      icon={ClipboardList}
      title="Список для комірника"
      subtitle={counts ?? (problem ? undefined : 'Рахую…')}
      maxWidth={760}
      zIndex={2100}
      isDirty={isWriting}
      onClose={onClose}
    >
      {list ? (
        <LoadedList list={list} onList={setList} orders={asked} drafts={drafts} />
      ) : problem ? (
        <div className="pick-waiting">
          <p role="alert">{problem}</p>
          <Button onClick={() => setProblem('')}>Спробувати ще раз</Button>
        </div>
      ) : (
        <p className="pick-waiting" role="status">
          Завантаження…
        </p>
      )}
    </Dialog>
  )
}

interface LoadedProps {
  list: PickListRecord
  onList: (change: (known: PickListRecord | undefined) => PickListRecord | undefined) => void
  orders: KnownOrderRef[]
  drafts: NoteDrafts
}
function LoadedList({ list, onList, orders, drafts }: LoadedProps) {
  const isMobile = useIsMobile()
  const [view, setView] = useState<PickView>(() => (readText('kx_pick_list_view') === 'items' ? 'items' : 'orders'))
  const [status, setStatus] = useState('')
  const { isBusy, write } = useWrite()
  const [link, setLink] = useShownLink(list.link)
  const noPhotos = useStoredChoice('kx_pick_list_no_photos', '1', '0')
  const costs = useStoredChoice('kx_pick_list_costs', '1', '0')
  const invoice = useStoredChoice('kx_pick_list_tpl', 'invoice', 'list')
  const isEmpty = list.items.length === 0
  const hasOrders = pickedOrders(list).length > 0

  function handleView(next: PickView) {
    writeText('kx_pick_list_view', next)
    setView(next)
  }
  const handleNote = (key: string, note: string | null) =>
    onList((known) => {
      if (!known) return known
      const by_order = known.by_order.map((one) => (one.key === key ? { ...one, note: note ?? '' } : one))
      return { ...known, by_order }
    })

  /** As it stands on the screen: with a note that is still being typed. */
  const shownList = () => ({
    ...list,
    by_order: list.by_order.map((one) => ({ ...one, note: drafts.get(one.id)?.text ?? one.note })),
  })
  function print() {
    const isOpened = invoice.isOn
      ? printPickInvoices(list, { costs: costs.isOn })
      : printPickList(shownList(), { photos: !noPhotos.isOn, view, costs: costs.isOn })
    setStatus(isOpened ? '' : 'Дозвольте спливаючі вікна для друку')
  }
  const copy = async () =>
    setStatus((await copyText(pickText(shownList(), view))) ? 'Скопійовано' : 'Не вдалося скопіювати')
  const tellCopied = (isCopied: boolean) =>
    setStatus(isCopied ? 'Посилання скопійовано' : 'Скопіюйте посилання з поля вище')
  const copyLink = async ({ url }: PickLinkRecord) => tellCopied(await copyText(url))

  function change(work: () => Promise<void>) {
    setStatus('')
    return write(() => work().catch((failure) => setStatus(errorText(failure, byStatus))))
  }
  const createLink = () =>
    change(async () => {
      const making = makePickLink(orders)
      const copying = copyTextAsync(making.then(({ url }) => url))
      setLink(await making)
      tellCopied(await copying)
    })
  const revoke = ({ id }: PickLinkRecord) =>
    change(async () => {
      if (!(await askToRevoke(id))) return
      setLink(null)
      setStatus('Посилання відкликано')
    })

  // Phones have them above the list: in the footer they would take its place.
  const printOptions = (
    <div className="pick-options">
      <CheckLine checked={!noPhotos.isOn} onChange={noPhotos.toggle} title="Друкувати фото товарів">
        Друкувати фото
      </CheckLine>
      {list.cost_total !== undefined && (
        <CheckLine
          checked={costs.isOn}
          onChange={costs.toggle}
          title="Закупівельна ціна, сума рядка й «Разом» унизу аркуша"
        >
          Друкувати закупівлю й суму
        </CheckLine>
      )}
      <CheckLine
        checked={invoice.isOn}
        onChange={invoice.toggle}
        title="А4 альбомно, дві накладні поруч: назва, к-сть, ціна, сума — без фото"
      >
        Шаблон «Накладна»
      </CheckLine>
    </div>
  )

  return (
    <>
      <div className="pick-body">
        {!isEmpty && (
          <GlassSeg size="sm" ariaLabel="Вигляд списку" options={PICKING_VIEWS} value={view} onChange={handleView} />
        )}
        {isMobile && printOptions}
        {list.skipped_canceled > 0 && <p>Скасовані не враховано: {list.skipped_canceled}</p>}
        {isEmpty ? (
          <p>В обраних замовленнях немає товарів для збору.</p>
        ) : (
          <PickListBody list={list} view={view} link={link} drafts={drafts} onNote={handleNote} />
        )}
      </div>
      <footer className="pick-foot">
        {isActiveLink(link) && (
          <PickLinkBand
            key={link.id}
            link={link}
            isNew={link.id !== list.link?.id}
            isBusy={isBusy}
            onCopy={() => copyLink(link)}
            onRevoke={() => revoke(link)}
          />
        )}
        {!isMobile && printOptions}
        <span className="pick-status" role="status">
          {status}
        </span>
        <div className="pick-actions">
          {hasOrders && <PrintLabelsButton list={list} onStatus={setStatus} />}
          {!isActiveLink(link) && (
            <Button
              icon={Link2}
              isBusy={isBusy}
              busyLabel="Створюю…"
              title="Посилання лише для перегляду на 7 днів: фото, назва, кількість і ТТН. Без цін і даних покупця. Комірник відмічає «Запаковано», ви бачите це тут."
              disabled={!hasOrders}
              onClick={createLink}
            >
              Посилання для комірника
            </Button>
          )}
          <Button icon={Copy} disabled={isEmpty} onClick={copy}>
            Скопіювати
          </Button>
          <Button icon={Printer} kind="primary" disabled={isEmpty} onClick={print}>
            Друкувати
          </Button>
        </div>
      </footer>
    </>
  )
}

/** The link that came with the list or was made here, as the last poll knows it. */
function useShownLink(given: PickLinkRecord | null) {
  const [known, setKnown] = useState(given)
  const { data } = usePickLink(known?.id ?? null)
  return [known && data?.id === known.id ? data : known, setKnown] as const
}

/** A print option that this browser remembers; anything but `on` leaves it off. */
function useStoredChoice(key: StorageKey, on: string, off: string) {
  const [isOn, setOn] = useState(() => readText(key) === on)
  function toggle() {
    writeText(key, isOn ? off : on)
    setOn(!isOn)
  }
  return { isOn, toggle }
}
