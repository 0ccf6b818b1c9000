/*
 * Shows the goods of the selected orders as one list to pick by, and hands it on as text or as a
 * link. The sheet reads the list on opening, keeps it in state and gives the footer the text of
 * the chosen view and the list's link. A link made or revoked is reported back and written into
 * that list, so the packing note and the footer's buttons change together. The label buttons share
 * the flash with the footer, where its line is drawn.
 */
import { useCallback, useEffect, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { copyText } from '@/core/clipboard'
import { readText, writeText } from '@/core/storage'
import { makePickLink, readPickList, revokePickLink } from '@/orders/orderData'
import {
  isActiveLink,
  PICKING_VIEWS,
  type PickLinkRecord,
  type PickListRecord,
  type PickView,
  pickedOrders,
} from '@/orders/pickList'
import { Note } from '@/ui_kit/Note'
import { BottomSheet } from '../BottomSheet'
import { GlassButton, MobileSegmentedControl, StateNote, Waiting } from '../controls'
import { mobileFormatQty, type OrderRef } from '../format'
import { callNative } from '../native'
import { FlashLine } from '../screen_kit/FlashLine'
import { tap } from '../screen_kit/pieces'
import { type Flasher, useFlash } from '../screen_kit/useFlash'
import { pickListText } from './pickListText'
import { PickLabels, PickLines } from './pickParts'

const TITLE = 'Список для комірника'

export function PickListSheet({ orders: selected, onClose }: { orders: readonly OrderRef[]; onClose: () => void }) {
  // Fixed at opening: a new array from the caller would otherwise change `load` and read the list
  // again.
  const [orders] = useState(() => selected.map(({ id, marketplace, shop_id }) => ({ id, marketplace, shop_id })))
  const [list, setList] = useState<PickListRecord>()
  const [failure, setFailure] = useState<Error | null>(null)
  // Anything stored other than 'items', or nothing at all, means 'orders'.
  const [view, setView] = useState<PickView>(() => (readText('kx_pick_list_view') === 'items' ? 'items' : 'orders'))
  const note = useFlash()

  // Serves the retry button too: clearing the failure first brings the collecting note back while
  // there is no list.
  const load = useCallback(() => {
    setFailure(null)
    readPickList(orders).then(setList, setFailure)
  }, [orders])
  useEffect(load, [load])

  function handleView(next: PickView) {
    writeText('kx_pick_list_view', next)
    setView(next)
  }
  const subtitle = list
    ? `замовлень ${list.orders} · товарів ${list.items.length} · одиниць ${mobileFormatQty(list.total_qty)}`
    : `обрано замовлень: ${orders.length}`
  // A new link replaces only `link`, so the goods stay as they were read and no second request is
  // made.
  const footer = list && (
    <Sharing
      orders={orders}
      text={pickListText(list, view)}
      link={list.link}
      note={note}
      onLink={(link) => setList({ ...list, link })}
    />
  )

  return (
    <BottomSheet title={TITLE} subtitle={subtitle} isTall onClose={onClose} footer={footer}>
      {failure && <Waiting error={failure} onRetry={load} />}
      {!list && !failure && <StateNote>Збираю список…</StateNote>}
      {list && (
        <div className="pw-stack">
          <MobileSegmentedControl label="Вигляд" options={PICKING_VIEWS} value={view} onChange={handleView} />
          {isActiveLink(list.link) && (
            <Note>
              Посилання для комірника: запаковано {list.link.orders_packed} з{' '}
              {list.link.orders || pickedOrders(list).length}
            </Note>
          )}
          <PickLabels list={list} note={note} />
          <PickLines list={list} view={view} />
        </div>
      )}
    </BottomSheet>
  )
}

interface SharingProps {
  orders: readonly OrderRef[]
  text: string
  link: PickLinkRecord | null
  note: Flasher
  onLink: (link: PickLinkRecord | null) => void
}

function Sharing({ orders, text, link, note, onLink }: SharingProps) {
  const { write, isBusy } = useWrite()
  // Making and revoking go through one write, so `isBusy` covers both. A failure is caught here
  // and shown in the flash line.
  const changeLink = (work: () => Promise<void>) =>
    write(() => work().catch((problem) => note.fail(errorText(problem))))

  // When native sharing fails, the link alone is copied, or the text if there is no link. An error
  // that mentions "cancel" is taken for the user closing the dialog and ends quietly.
  async function share(shared: string, url?: string) {
    try {
      await callNative('Share', 'share', { title: TITLE, text: shared, url })
    } catch (problem) {
      if (/cancel/i.test(errorText(problem))) return
      if (await copyText(url ?? shared)) note.succeed(url ? 'Посилання скопійовано' : 'Скопійовано')
      else note.fail('Не вдалося поділитись')
    }
  }
  async function copy() {
    if (await copyText(text)) note.succeed('Скопійовано')
    else note.fail('Не вдалося скопіювати')
  }
  // The link is reported before it is shared, so it is on screen and can be revoked even if the
  // sharing is cancelled.
  async function create() {
    const made = await makePickLink(orders)
    onLink(made)
    await share(TITLE, made.url)
  }
  // The list drops the link only after the request has succeeded; a failure leaves it and its
  // buttons in place.
  async function revoke({ id }: PickLinkRecord) {
    if (!confirm('Відкликати посилання? Комірник більше не зможе його відкрити.')) return
    await revokePickLink(id)
    onLink(null)
    note.succeed('Посилання відкликано')
  }

  return (
    <div className="ph-stack ph-grow">
      <div className="ph-two">
        <GlassButton onClick={tap(copy)}>Скопіювати</GlassButton>
        <GlassButton onClick={tap(() => share(text))}>Поділитись</GlassButton>
      </div>
      {isActiveLink(link) ? (
        <div className="ph-two">
          <GlassButton isAccent onClick={tap(() => share(TITLE, link.url))}>
            Надіслати посилання
          </GlassButton>
          <GlassButton disabled={isBusy} onClick={() => changeLink(() => revoke(link))}>
            Відкликати
          </GlassButton>
        </div>
      ) : (
        <GlassButton isAccent isBusy={isBusy} busyLabel="Створюю…" onClick={tap(() => changeLink(create))}>
          Посилання для комірника
        </GlassButton>
      )}
      <FlashLine flash={note.flash} />
    </div>
  )
}
