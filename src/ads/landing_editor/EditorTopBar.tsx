/*
 * Draws the bar at the top of the landing editor: the way out, the title with the state of saving
 * and publication, and the buttons to generate, preview and publish. It is derived wholly from the
 * session state and the width of the screen, and presses are handed to the parent. Texts shrink or
 * disappear on narrow screens, while the actions keep their accessible names.
 */
import { ArrowLeft, Check, ExternalLink, Sparkles } from 'lucide-react'
import { formatDayTime } from '@/core/time'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { Spinner } from '../AdsControls'
import type { SessionState } from './LandingSession'

/**
 * The missing date is checked first: a landing that was never published says so, even if
 * isUnpublished is set as well. Only then do pending changes take precedence over the date.
 */
function publicationLabel({ meta, isUnpublished }: SessionState) {
  const published = formatDayTime(meta?.published_at)
  if (!published) return 'Ще не опубліковано'
  return isUnpublished ? 'Є неопубліковані зміни' : `Опубліковано ${published}`
}

/**
 * Whatever is neither an error nor saved, an unset state included, is shown as saving.
 */
function SaveStatus({ saveState }: SessionState) {
  if (saveState === 'error') return <span data-ink="bad">Не збережено</span>
  if (saveState === 'saved')
    return (
      <span>
        <Check size={13} aria-hidden="true" /> Збережено
      </span>
    )
  return (
    <span>
      <Spinner /> Зберігаю…
    </span>
  )
}

interface Props {
  title: string
  state: SessionState
  isMobile: boolean
  onLeave: () => void
  onGenerate: () => void
  onPreview: () => void
  onPublish: () => void
}

export function EditorTopBar({ title, state, isMobile, onLeave, onGenerate, onPreview, onPublish }: Props) {
  const { busy, config, previewAddress } = state
  // Generating and publishing need a loaded config and no other work in progress. Preview depends
  // only on having an address, so it stays available while the session is busy.
  const isIdle = Boolean(config) && !busy
  // On an upright tablet too, the button's text would lie over whether all is saved.
  const isNarrow = useIsMobile(960)
  // The aria-label of the generate button is constant because its visible text is gone on narrow
  // screens; the title appears only then, to explain the bare icon.
  return (
    <header className="le-bar">
      <Button size="lg" icon={ArrowLeft} title="Назад" aria-label="Назад до Ads Hub" onClick={onLeave}>
        {!isMobile && 'Ads Hub'}
      </Button>
      <div className="le-heading">
        <h1>{title}</h1>
        {config && (
          <p className="ah-label">
            <SaveStatus {...state} />
            {!isMobile && <span>· {publicationLabel(state)}</span>}
          </p>
        )}
      </div>
      <Button
        size="lg"
        icon={Sparkles}
        aria-label="Згенерувати тексти ШІ"
        title={isNarrow ? 'Згенерувати тексти ШІ' : undefined}
        isBusy={busy === 'generate'}
        disabled={!isIdle}
        onClick={onGenerate}
      >
        {!isNarrow && 'Згенерувати тексти ШІ'}
      </Button>
      {!isMobile && (
        <Button size="lg" icon={ExternalLink} disabled={!previewAddress} onClick={onPreview}>
          Превʼю
        </Button>
      )}
      <Button size="lg" kind="primary" isBusy={busy === 'publish'} disabled={!isIdle} onClick={onPublish}>
        Опублікувати
      </Button>
    </header>
  )
}
