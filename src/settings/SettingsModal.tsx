import { ChevronLeft, LogOut, X } from 'lucide-react'
import { type ComponentType, Suspense, use, useState } from 'react'
import { loadable } from '@/core/loading/loadable'
import type { AskedSection, SettingsSectionProps, Theme } from '@/core/shell'
import { hasUnsaved, mayLeave, PlaceContext } from '@/core/unsaved'
import { useIsMobile } from '@/core/useIsMobile'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { maySeeSection, SETTINGS_SECTIONS, UNLISTED_SECTIONS } from './sections'
import './SettingsModal.css'
// Before any section's own styles, which build on these.
import './SettingsRow.css'
import './sectionParts.css'

const bodies = new Map<string, ComponentType<SettingsSectionProps>>()
for (const { key, load } of SETTINGS_SECTIONS) bodies.set(key, loadable(load))
for (const [key, load] of Object.entries(UNLISTED_SECTIONS)) bodies.set(key, loadable(load))

interface SettingsModalProps {
  open: boolean
  onClose: () => void
  theme: Theme
  onSetTheme: (theme: Theme) => void
  asked: AskedSection
  onLogout?: () => void
  /** A page of the workspace instead of a dialog over it. */
  asPage?: boolean
}

export function SettingsModal({ open, asPage = false, ...props }: SettingsModalProps) {
  const isNarrow = useIsMobile(719)
  if (asPage) return open && <Frame {...props} isNarrow={isNarrow} form="page" />
  return (
    <LiquidGlassModal
      open={open}
      onClose={props.onClose}
      maxWidth={880}
      zIndex={2050}
      fullscreen={isNarrow}
      label="Налаштування"
    >
      <Frame {...props} isNarrow={isNarrow} form="dialog" />
    </LiquidGlassModal>
  )
}

interface FrameProps extends Omit<SettingsModalProps, 'open' | 'asPage'> {
  isNarrow: boolean
  form: 'page' | 'dialog'
}
/** A narrow window shows the list and the section one after the other, a wide one side by side. */
function Frame({ asked, isNarrow, form, theme, onSetTheme, onClose, onLogout }: FrameProps) {
  const rows = SETTINGS_SECTIONS.filter(maySeeSection)
  const place = use(PlaceContext)
  const [chosen, setChosen] = useState(asked)
  const [isListOpen, setListOpen] = useState(startsOnList(asked.section))
  const [wasNarrow, setWasNarrow] = useState(isNarrow)
  // Asked for a section while it is open, or turned: it starts as if it had just been opened. The shell hands a wish on
  // when it has time, so a press in the list may be the later one.
  const isAskedAnew = asked.at > chosen.at
  if (isAskedAnew || wasNarrow !== isNarrow) {
    setWasNarrow(isNarrow)
    if (isAskedAnew) setChosen(asked)
    // The list would take the place of a section in which somebody is typing.
    if (!hasUnsaved(place)) setListOpen(startsOnList(asked.section))
  }
  const current = chosen.section

  const open = (section: string) => {
    if (!mayLeave(place)) return
    setChosen({ section, at: performance.now() })
    setListOpen(false)
  }
  const isDialog = form === 'dialog'
  const close = (
    <button type="button" className="lg-close" aria-label="Закрити" onClick={onClose}>
      <X size={16} />
    </button>
  )
  return (
    <div className="settings" data-form={form} data-narrow={isNarrow || undefined}>
      {(!isNarrow || isListOpen) && (
        <nav className="settings-list" aria-label="Розділи налаштувань">
          <header>
            <h1>Налаштування</h1>
            {isNarrow && isDialog && close}
          </header>
          {rows.map(({ key, label, Icon }) => (
            <button
              key={key}
              type="button"
              aria-current={key === current ? 'page' : undefined}
              onClick={() => open(key)}
            >
              <Icon size={16} strokeWidth={1.8} />
              {label}
            </button>
          ))}
          {!isNarrow && (
            <footer>
              {onLogout && (
                <button type="button" title="Вийти з акаунта" onClick={onLogout}>
                  <LogOut size={16} strokeWidth={1.8} />
                  Вийти
                </button>
              )}
              {isDialog && (
                <button type="button" onClick={onClose}>
                  <X size={16} strokeWidth={1.8} />
                  Закрити (Esc)
                </button>
              )}
            </footer>
          )}
        </nav>
      )}
      {(!isNarrow || !isListOpen) && (
        <section className="settings-section">
          <header>
            {isNarrow && (
              <button
                type="button"
                className="lg-close"
                aria-label="Назад"
                onClick={() => mayLeave(place) && setListOpen(true)}
              >
                <ChevronLeft size={18} />
              </button>
            )}
            <h2>{rows.find(({ key }) => key === current)?.label}</h2>
            {!isNarrow && isDialog && close}
          </header>
          <div className="settings-body">
            <SectionBody section={current} navigate={open} theme={theme} onSetTheme={onSetTheme} />
          </div>
        </section>
      )}
    </div>
  )
}
const startsOnList = (section: string) => !section || section === 'profile'

interface BodyProps extends Pick<SettingsSectionProps, 'navigate' | 'theme' | 'onSetTheme'> {
  section: string
}
function SectionBody({ section, ...props }: BodyProps) {
  const row = SETTINGS_SECTIONS.find(({ key }) => key === section)
  const shown = row && !maySeeSection(row) ? 'profile' : section
  const Body = bodies.get(shown)
  if (!Body) return null
  return (
    <Suspense fallback={<p className="settings-wait">Завантажую…</p>}>
      <Body key={shown} embedded onClose={() => {}} {...props} />
    </Suspense>
  )
}
