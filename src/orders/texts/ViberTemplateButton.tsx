import { ChevronDown, ExternalLink } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { viberChat } from '@/core/chatLinks'
import { copyText } from '@/core/clipboard'
import { showToast } from '@/core/events'
import { normalizePhoneUa } from '@/core/format'
import { useLastKnown } from '@/core/useLastKnown'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { Popover } from '@/ui_kit/Popover'
import type { ViberTemplateRecord } from '../order'
import { reportTextCopied, useOrderTexts } from '../orderData'
import type { ViberTemplateButtonProps } from '../screenParts'
import './ViberTemplateButton.css'

const NONE: ViberTemplateRecord[] = []
const OPEN_CHAT = 'Відкрити чат з покупцем у Viber без шаблону'

/** Copies one of the seller's ready texts, filled in for this order, and opens the buyer's chat to paste it into. */
export default function ViberTemplateButton({ order, phone, prefetched, compact = false }: ViberTemplateButtonProps) {
  const { data: texts, error } = useOrderTexts(order, !prefetched)
  const fitting = prefetched ?? texts?.items ?? NONE
  const others = prefetched ? NONE : (texts?.others ?? NONE)
  const [isOpen, setOpen] = useState(false)
  const box = useRef<HTMLSpanElement>(null)
  const chat = viberChat(normalizePhoneUa(phone) || phone)

  async function choose(template: ViberTemplateRecord) {
    setOpen(false)
    const isCopied = await copyText(template.text)
    const [gap] = /\{\w+\}/.exec(template.text) ?? []
    showToast({
      ok: isCopied,
      title: isCopied
        ? 'Текст скопійовано — вставте в чат Viber (Ctrl+V)'
        : 'Не вдалося скопіювати текст, чат відкрито',
      text: isCopied && gap ? `У тексті лишилося ${gap}: впишіть перед надсиланням` : undefined,
    })
    if (isCopied) reportTextCopied(order, template.id)
  }

  const hasTexts = useLastKnown('viber_texts', texts && fitting.length + others.length > 0) !== 'false'
  const isAwaited = hasTexts && !compact && !prefetched && !texts && !error
  const [only] = fitting
  if (!only && others.length === 0)
    return (
      <ButtonLink
        className="viber-main"
        data-compact={compact || undefined}
        data-awaited={isAwaited || undefined}
        href={chat}
        title="Відкрити чат з покупцем у Viber (потрібен Viber на компʼютері)"
      >
        Viber
      </ButtonLink>
    )

  const toggle = (
    <Button
      icon={ChevronDown}
      title="Обрати інший шаблон"
      aria-label="Обрати інший шаблон"
      aria-haspopup="menu"
      aria-expanded={isOpen}
      onClick={() => setOpen(!isOpen)}
    ></Button>
  )
  const plainChat = <ButtonLink icon={ExternalLink} href={chat} title={OPEN_CHAT} aria-label={OPEN_CHAT}></ButtonLink>
  let controls: ReactNode
  if (!only)
    controls = (
      <>
        <ButtonLink
          className="viber-main"
          href={chat}
          title="Відкрити чат без шаблону: до цього замовлення жоден не підходить за умовами"
        >
          Viber
        </ButtonLink>
        {toggle}
      </>
    )
  else if (fitting.length === 1)
    controls = (
      <>
        <ButtonLink className="viber-main" href={chat} title={only.text} onClick={() => choose(only)}>
          Viber{!compact && <span> · {only.label}</span>}
        </ButtonLink>
        {others.length > 0 && toggle}
        {plainChat}
      </>
    )
  else
    controls = (
      <>
        <Button className="viber-main" aria-haspopup="menu" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          Viber · {!compact && 'шаблонів: '}
          {fitting.length}
          <ChevronDown size={13} aria-hidden="true" />
        </Button>
        {plainChat}
      </>
    )

  return (
    <span ref={box} className="viber" data-compact={compact || undefined}>
      {controls}
      {isOpen && (
        <Popover
          anchor={box}
          role="menu"
          label="Шаблони Viber"
          className="kx-menu lg-card viber-menu"
          onClose={() => setOpen(false)}
        >
          <div>
            <Templates templates={fitting} chat={chat} onChoose={choose} />
            {others.length > 0 && <small>{only ? 'Інші шаблони' : 'Шаблони поза умовами'}</small>}
            <Templates templates={others} chat={chat} onChoose={choose} />
          </div>
        </Popover>
      )}
    </span>
  )
}

interface TemplatesProps {
  templates: readonly ViberTemplateRecord[]
  chat: string
  onChoose: (template: ViberTemplateRecord) => void
}
const Templates = ({ templates, chat, onChoose }: TemplatesProps) =>
  templates.map((template) => (
    <a key={template.id} role="menuitem" className="kx-menu-item" href={chat} onClick={() => onChoose(template)}>
      <b>{template.label}</b>
      <span>{template.text}</span>
    </a>
  ))
