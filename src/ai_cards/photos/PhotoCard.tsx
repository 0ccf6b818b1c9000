/*
 * Shows the photo panel of a card: upload and web search buttons, notes about too few or unsaved
 * photos, the reference and style pickers, the photo grid and the viewer. The photos live in the
 * builder state, while the panel itself keeps the place open in the viewer and the photo list it
 * last saw. The reference picker and the grid hand a place to setViewed, which opens the viewer,
 * and the viewer moves or clears that same value. Buttons go through photoActions, which write to
 * the builder, and the result comes back as new props.
 */
import { CircleAlert, Image, Link, Upload } from 'lucide-react'
import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { Button, buttonClass } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { FileButton } from '@/ui_kit/FileButton'
import { Note } from '@/ui_kit/Note'
import { Panel } from '@/ui_kit/Panel'
import type { BuilderProps } from '../builder/Builder'
import { BusyIcon } from '../builder/BusyIcon'
import { CardReferencePicker } from '../images/CardReferencePicker'
import { CardStylePicker } from '../images/CardStylePicker'
import { isInMemory } from '../productCard'
import { PhotoGrid } from './PhotoGrid'
import { addPhotoFile, findWebImages } from './photoActions'
import './photos.css'

/**
 * The viewer's code is imported on demand. The module exports it by name, so it is wrapped here as
 * a default export.
 */
const photoViewer = loadable(async () => ({ default: (await import('./viewers')).PhotoViewer }))

export function PhotoCard({ builder, state, marketplace }: BuilderProps & { marketplace: string }) {
  // Null means closed. Place 0 is a real photo, so the checks below compare with null and don't
  // test for truthiness.
  const [viewed, setViewed] = useState<number | null>(null)
  const { images, busy } = state
  const [known, setKnown] = useState(images)
  // This runs during render and not in an effect, so React renders again before the viewer can
  // show the wrong photo. In this pass `known` still holds the old list, which tells which picture
  // was open. Storing the new list makes the condition false next time; without that the render
  // would loop.
  if (known !== images) {
    setKnown(images)
    // One that is made meanwhile comes before others: the viewer stays at its photo.
    const place = images.findIndex(({ source }) => viewed !== null && source === known[viewed]?.source)
    // With B open at place 1 of [A, B], a new list [N, A, B] moves the viewer to 2. If the picture
    // is gone, the place is left alone.
    if (place >= 0) setViewed(place)
  }
  const card = { builder, state }
  const count = images.length
  // Both upload buttons share these props: the one in the header and the one in the empty state.
  // `accept` merely narrows the file chooser, so addPhotoFile checks the type itself.
  const upload = { className: buttonClass({}), accept: 'image/*', onFile: (file: File) => addPhotoFile(builder, file) }
  return (
    <Panel
      title={
        <span className="ai-line">
          <Image size={16} aria-hidden /> Фото ({count})
        </span>
      }
      actions={
        count > 0 && (
          <div className="ai-line">
            <Button icon={Link} disabled={busy.web || !state.scraped} onClick={() => findWebImages(builder)}>
              {busy.web ? '…' : 'Ще з інтернету'}
            </Button>
            <FileButton {...upload}>
              <Upload size={15} /> Завантажити своє
            </FileButton>
          </div>
        )
      }
    >
      {count > 0 && count < 3 && (
        <Note tone="warning" className="ai-alert">
          <CircleAlert size={15} aria-hidden />
          Лише {count} фото. Для картки на маркетплейсі потрібно щонайменше 3 — товари з 1–2 фото гірше показуються в
          пошуку і рідше купуються.
        </Note>
      )}
      {state.isStorageFull ? (
        <Note tone="warning">
          Не вдалося зберегти чернетку в браузері — сховище переповнене. Скачай потрібні фото й скопіюй тексти.
        </Note>
      ) : (
        images.some(isInMemory) && (
          <Note>
            Згенеровані й завантажені фото не зберігаються в браузері — скачай потрібні, після перезавантаження сторінки
            вони зникнуть.
          </Note>
        )
      )}
      {count === 0 && (
        <EmptyState
          icon={Image}
          title="Додайте фото товару"
          text={
            <>
              AI знайде 10-20 фото з Amazon / AliExpress / бренд-сайтів за моделлю та характеристиками,
              <br />
              <b>або</b> завантажте власне фото для найточнішого результату.
            </>
          }
        >
          <Button kind="primary" disabled={busy.web} onClick={() => findWebImages(builder)}>
            <BusyIcon icon={Link} isBusy={busy.web} /> {busy.web ? 'Шукаю… (~30 сек)' : 'Знайти в інтернеті'}
          </Button>
          <FileButton {...upload}>
            <Upload size={15} /> Завантажити своє фото
          </FileButton>
        </EmptyState>
      )}
      <div className="ai-studio">
        {count > 0 && <CardReferencePicker {...card} onView={setViewed} />}
        <CardStylePicker {...card} marketplace={marketplace} />
      </div>
      {count > 0 && <PhotoGrid {...card} onView={setViewed} />}
      {viewed !== null && <LazyPart part={photoViewer} photos={images} place={viewed} onPlace={setViewed} />}
    </Panel>
  )
}
