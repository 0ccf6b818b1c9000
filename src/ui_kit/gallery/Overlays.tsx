/*
 * Shows what opens above the page: modals, alone and stacked, a popover, toasts, a lightbox, a
 * menu and yes-or-no questions. The modals stay in the tree and are told through `open` whether to
 * show, while the popovers are mounted only when needed. One state describes the first two stacks
 * of modals, so closing an upper one means naming the one beneath. Two small components carry the
 * rest: a field whose list lies over its modal, and a button that shows the answer to its
 * question.
 */
import { ListFilter, Store } from 'lucide-react'
import { useRef, useState } from 'react'
import { askFirst, type Question } from '@/core/askFirst'
import { sendEvent } from '@/core/events'
import { Button } from '../Button'
import { FloatingToast } from '../FloatingToast'
import { ImageLightbox } from '../ImageLightbox'
import { LGHeader } from '../LGHeader'
import { LGToggle } from '../LGToggle'
import { LiquidGlassModal } from '../LiquidGlassModal'
import { OverflowMenuButton } from '../OverflowMenuButton'
import { Popover } from '../Popover'
import { Section, Show } from './Show'

/**
 * The encoding is needed because of the `#` in the colours: unescaped, it would begin the URL's
 * fragment and cut the picture off there.
 */
const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600"><rect width="800" height="600" fill="#6366f1"/><circle cx="400" cy="300" r="160" fill="#faf7ef"/></svg>',
)}`

export default function Overlays() {
  // Names the topmost modal, and two of the values keep a second one open below it. With 'over',
  // the card stays open underneath, and closing returns to 'card'. With 'top', the page stays open
  // but `hidden`, and closing returns to 'page'. Null closes them all. A new value for a stacked
  // modal has to be added to the `open` condition of the one beneath as well, or that one would
  // close.
  const [open, setOpen] = useState<'card' | 'over' | 'page' | 'top' | null>(null)
  // The button flips it, and the popover's own `onClose` only clears it.
  const [isFilter, setFilter] = useState(false)
  // Each click makes a new object, so the same message shown twice is still a change of state.
  // Null means no toast.
  const [toast, setToast] = useState<{ ok: boolean; msg: string } | null>(null)
  // Kept out here rather than in the editor, because `leaveEditor` has to read it.
  const [draft, setDraft] = useState('')
  // Refuses to close while there is text: `!draft` is then false and `setOpen` isn't reached. An
  // empty draft leads back to the page. The modal and its header both get this function, so
  // neither way of closing goes round the rule.
  const leaveEditor = () => !draft && setOpen('page')
  // Ties the popover to its button. The popover gets the ref and not the element, which isn't
  // there yet during the first render.
  const filter = useRef<HTMLButtonElement>(null)
  // Both values keep the modal open, and 'list' also opens the list over it. Closing the list sets
  // 'dialog' instead of null, so the modal beneath stays; only the modal's own `onClose` ends
  // both.
  const [isChoosing, setChoosing] = useState<'dialog' | 'list' | null>(null)
  // The lightbox gets no props: the photo button reaches it by the 'open-lightbox' event, so it
  // has to be mounted before the click.
  return (
    <Section title="Вікна">
      <Show name="LiquidGlassModal">
        <Button size="lg" onClick={() => setOpen('card')}>
          Картка
        </Button>
        <Button size="lg" onClick={() => setOpen('page')}>
          На весь екран
        </Button>
        <Button size="lg" onClick={() => setChoosing('list')}>
          Вікно зі списком
        </Button>
      </Show>
      <Show name="Popover, toast, lightbox">
        <Button ref={filter} icon={ListFilter} size="lg" onClick={() => setFilter(!isFilter)}>
          Фільтр
        </Button>
        <Button size="lg" onClick={() => setToast({ ok: true, msg: 'Залишки оновлено' })}>
          Успіх
        </Button>
        <Button
          size="lg"
          onClick={() => setToast({ ok: false, msg: 'Не вдалося зберегти: сервер не відповідає. Спробуйте ще раз.' })}
        >
          Помилка
        </Button>
        <Button size="lg" onClick={() => sendEvent('open-lightbox', { url: PICTURE, name: 'photo.svg' })}>
          Фото
        </Button>
      </Show>
      <Show name="question">
        <Asking name="Видати чек" question={{ title: 'Видати фіскальний чек на 329 ₴?', verb: 'Видати чек' }} />
        <Asking
          name="Видалити ФОП"
          question={{
            title: 'Видалити ФОП «Коваленко» з 540 замовленнями?',
            text: 'Дохід цього року, 496 433 ₴, зникне з «Єдиного податку» назавжди.',
            verb: 'Видалити',
            isDanger: true,
          }}
        />
      </Show>
      <Show name="menu that opens a dialog">
        <OverflowMenuButton
          label="Дії"
          items={[{ label: 'Відкрити картку', onClick: () => setOpen('card') }, null, { divider: true }]}
        />
      </Show>
      {isFilter && (
        <Popover anchor={filter} onClose={() => setFilter(false)} label="Фільтр" style={{ padding: 16, width: 260 }}>
          <label className="lg-label" style={{ marginBottom: 6 }} htmlFor="filter-city">
            Місто
          </label>
          <input id="filter-city" className="lg-input" placeholder="Київ" />
        </Popover>
      )}
      <LiquidGlassModal open={open === 'card' || open === 'over'} onClose={() => setOpen(null)}>
        <LGHeader
          icon={Store}
          title="Новий магазин"
          subtitle="Назва, яку бачите лише ви. Підключення каналів — наступним кроком."
          onClose={() => setOpen(null)}
        />
        <div className="lg-body">
          <input className="lg-input" placeholder="ФОП Ковальчук О. В." aria-label="Назва" />
          <div
            className="lg-section"
            style={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', padding: '14px 16px' }}
          >
            Синхронізувати замовлення
            <LGToggle on onChange={() => {}} ariaLabel="Синхронізувати замовлення" />
          </div>
          <div style={{ display: 'flex', alignItems: 'center', justifyContent: 'flex-end', gap: 10 }}>
            <OverflowMenuButton compact items={[{ label: 'Скопіювати налаштування', onClick: () => {} }]} />
            <Button size="lg" kind="ghost" onClick={() => setOpen('over')}>
              Ще одне вікно
            </Button>
            <Button size="lg" kind="primary" onClick={() => setOpen(null)}>
              Зберегти
            </Button>
          </div>
        </div>
      </LiquidGlassModal>
      <LiquidGlassModal open={open === 'over'} onClose={() => setOpen('card')} maxWidth={380}>
        <LGHeader title="Поверх першого" onClose={() => setOpen('card')} />
        <p className="lg-body" style={{ margin: 0 }}>
          Закривається окремо.
        </p>
      </LiquidGlassModal>
      <LiquidGlassModal
        open={open === 'page' || open === 'top'}
        hidden={open === 'top'}
        onClose={() => setOpen(null)}
        fullscreen
      >
        <LGHeader icon={Store} title="Магазини" onClose={() => setOpen(null)} />
        <div className="lg-body" style={{ justifyItems: 'start' }}>
          <Button size="lg" kind="primary" onClick={() => setOpen('top')}>
            Відкрити редактор
          </Button>
        </div>
      </LiquidGlassModal>
      <LiquidGlassModal open={open === 'top'} onClose={leaveEditor} fullscreen>
        <LGHeader title="Редактор магазину" onClose={leaveEditor} />
        <div className="lg-body">
          <input
            className="lg-input"
            aria-label="Назва"
            placeholder="Поки тут є текст, вікно не закриється"
            value={draft}
            onChange={(event) => setDraft(event.target.value)}
          />
        </div>
      </LiquidGlassModal>
      <LiquidGlassModal open={isChoosing !== null} onClose={() => setChoosing(null)}>
        <LGHeader title="Місто доставки" onClose={() => setChoosing(null)} />
        <div className="lg-body">
          <WithList isOpen={isChoosing === 'list'} onClose={() => setChoosing('dialog')} />
        </div>
      </LiquidGlassModal>
      <FloatingToast toast={toast} onClose={() => setToast(null)} />
      <ImageLightbox />
    </Section>
  )
}

/** Its list is there as soon as the field is. */
function WithList({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  // Still null while this component first renders, even when the list is rendered along with the
  // field. React fills it in when it commits, so the popover can measure the field only from its
  // effects on.
  const field = useRef<HTMLInputElement>(null)
  // `takesFocus` is off, so that the keyboard can stay in the field while the list is open.
  // Choosing the city only closes the list; nothing is written into the field.
  return (
    <>
      <input ref={field} className="lg-input" aria-label="Місто" />
      <p style={{ margin: 0, height: 80 }}>Список лежить поверх вікна.</p>
      {isOpen && (
        <Popover anchor={field} onClose={onClose} role="listbox" label="Міста" matchWidth takesFocus={false}>
          <button type="button" role="option" aria-selected={false} style={{ padding: 16 }} onClick={onClose}>
            Київ
          </button>
        </Popover>
      )}
    </>
  )
}

/**
 * Each button keeps its own answer, so the two questions don't affect each other.
 */
function Asking({ name, question }: { name: string; question: Question }) {
  // Undefined until the first answer. It must be told apart from false, which is an answer too and
  // shows as a no; a plain truth test would hide it.
  const [answer, setAnswer] = useState<boolean>()
  // Waits until the question is settled and then stores the result. The earlier answer stays on
  // the button while a new question is open.
  const ask = async () => setAnswer(await askFirst(question))
  return (
    <Button size="lg" onClick={ask}>
      {name}
      {answer !== undefined && (answer ? ': так' : ': ні')}
    </Button>
  )
}
