import { ChevronDown, FileText } from 'lucide-react'
import { type RefObject, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { sendEvent } from '@/core/events'
import { pickLang } from '@/core/lang'
import { canDo } from '@/core/rights'
import { isCovered } from '@/ui_kit/layers'
import { Popover } from '@/ui_kit/Popover'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { useChatTemplates } from '../chatsData'
import { quickReplies, selectionIn } from '../templates'

/** For a text that was just put into the field: the focus goes there, to a template's first gap or else the end. */
export function focusInserted(field: RefObject<HTMLTextAreaElement | null>, isTemplate = false) {
  requestAnimationFrame(() => {
    const area = field.current
    if (!area) return
    const end = area.value.length
    area.focus()
    area.setSelectionRange(...(isTemplate ? selectionIn(area.value) : ([end, end] as const)))
  })
}

/** For a text that was long on its way: whoever writes elsewhere by now, or has opened a dialog, goes on there. */
export function focusLate(field: RefObject<HTMLTextAreaElement | null>) {
  const isTyping = document.activeElement?.matches('input, textarea, select')
  if (!isTyping && !isCovered(field.current)) focusInserted(field)
}

export function TemplatesMenu({ onChoose }: { onChoose: (text: string) => void }) {
  const button = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  const { data, error, mutate } = useChatTemplates()
  const offered = quickReplies(data?.items ?? [])
  const label = pickLang('Шаблони', 'Templates')
  const close = () => setOpen(false)
  const closingAfter = (work: () => void) => () => {
    close()
    work()
  }

  return (
    <>
      <button
        ref={button}
        type="button"
        className="kx-chip chat-templates-button"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <FileText size={13} />
        {label}
        <ChevronDown size={13} />
      </button>
      {isOpen && (
        <Popover anchor={button} side="above" role="menu" label={label} className="kx-menu" onClose={close}>
          <div className="chat-templates" onPointerLeave={({ pointerType }) => pointerType === 'mouse' && close()}>
            {!data && error && <ReadProblem onRetry={mutate}>{errorText(error)}</ReadProblem>}
            {!data && !error && <p>{pickLang('Завантаження…', 'Loading…')}</p>}
            {data && offered.length === 0 && <p>Шаблонів ще немає</p>}
            {offered.map(({ id, label, text }) => (
              <button
                key={id}
                type="button"
                role="menuitem"
                className="kx-menu-item"
                title={text}
                onClick={closingAfter(() => onChoose(text))}
              >
                <span>{label}</span>
              </button>
            ))}
            {canDo('settings') && (
              <>
                <hr className="kx-menu-line" />
                <button
                  type="button"
                  role="menuitem"
                  className="kx-menu-item"
                  onClick={closingAfter(() => sendEvent('open-settings', { section: 'templates' }))}
                >
                  <span>⚙ {pickLang('Редагувати шаблони', 'Edit templates')} →</span>
                </button>
              </>
            )}
          </div>
        </Popover>
      )}
    </>
  )
}
