/*
 * Provides the frame shared by the editor's dialogs and, built on it, the message shown after a
 * landing is published. The frame puts a modal into a themed portal and adds a heading with a
 * close button. Neither component keeps an open flag: the parent shows a dialog by mounting it and
 * removes it when onClose is called.
 */
import { Check, Copy, ExternalLink, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { safeHref } from '@/core/safeLink'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { useCopied } from '@/ui_kit/useCopied'
import { EditorIconButton } from './EditorControls'

interface DialogProps {
  label: string
  title: string
  subtitle?: string
  maxWidth: number
  onClose: () => void
  children: ReactNode
}

/**
 * The title is both the visible heading and the modal's accessible label, while label is only the
 * small text in brackets. The close button and the modal's own way of closing share one onClose.
 */
const EditorDialog = ({ label, title, subtitle, maxWidth, onClose, children }: DialogProps) => (
  <ThemedPortal>
    <LiquidGlassModal open label={title} maxWidth={maxWidth} onClose={onClose}>
      <div className="ah-look le-dialog le-stack">
        <header>
          <div className="le-line">
            <span className="ah-label">[ {label} ]</span>
            <EditorIconButton icon={X} title="Закрити" onClick={onClose} />
          </div>
          <h2 className="ah-title">{title}</h2>
          {subtitle && <p className="ah-hint">{subtitle}</p>}
        </header>
        {children}
      </div>
    </LiquidGlassModal>
  </ThemedPortal>
)

/**
 * Offers the address in two ways: to copy and to open. The field is read-only and selects its
 * whole text on focus, so it can also be copied by hand. Only the link goes through safeHref; the
 * field and the copy button use the address exactly as given.
 */
export function PublishedDialog({ address, onClose }: { address: string; onClose: () => void }) {
  const { isCopied, copy } = useCopied(1_500)
  return (
    <EditorDialog
      label="Опубліковано"
      title="Лендинг опубліковано"
      subtitle="Зміни вже на сторінці"
      maxWidth={480}
      onClose={onClose}
    >
      <div className="le-line">
        <input
          className="ah-input"
          aria-label="Адреса лендинга"
          readOnly
          value={address}
          onFocus={({ target }) => target.select()}
        />
        <Button size="lg" icon={isCopied ? Check : Copy} onClick={() => copy(address)}>
          {isCopied ? 'Скопійовано' : 'Копіювати'}
        </Button>
      </div>
      <p className="ah-hint">
        Поки не підключено ваш домен, сторінка відкривається з банером «Попередній перегляд» — для запуску реклами домен
        знадобиться (підключення зʼявиться наступним кроком).
      </p>
      <ButtonLink
        icon={ExternalLink}
        size="lg"
        kind="primary"
        href={safeHref(address)}
        target="_blank"
        rel="noreferrer"
      >
        Відкрити сторінку
      </ButtonLink>
    </EditorDialog>
  )
}
