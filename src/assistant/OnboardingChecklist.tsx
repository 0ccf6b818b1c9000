/*
 * Leads a new seller through the first setup steps and gives way to `fallback` when there is
 * nothing to lead through. The steps and their progress are computed from the onboarding state; a
 * step is opened by an event to the part of the app where it is done, and skipped by a write to
 * that state. Only the folding is kept in local storage.
 */
import { ArrowRight, Check, ChevronDown, Rocket } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { type ShopEditorFocus, sendEvent } from '@/core/events'
import { useShops } from '@/core/shop'
import { readText, writeText } from '@/core/storage'
import { Button } from '@/ui_kit/Button'
import { type OnboardingState, onboardingProgress, SETUP_STEP_KEYS } from './onboarding'
import { changeOnboarding, useOnboarding } from './onboardingData'
import './setup/OnboardingChecklist.css'

/**
 * `shopId` is undefined until a shop is known. The editor cannot be opened without one, so each
 * step except automation then leads to the shop settings.
 */
function openStep(step: string, { has }: OnboardingState, shopId: number | undefined) {
  if (step === 'automation') return sendEvent('open-automations')
  if (step === 'connect' || !shopId) return sendEvent('open-settings', { section: 'shops' })
  // Maps a step to the card that the shop editor should bring forward. With Rozetka already
  // connected, its step points at the `prom` card instead. A step without an entry here opens the
  // editor with no focus.
  const cards: Record<string, ShopEditorFocus> = {
    rozetka: has?.rozetka ? 'prom' : 'rozetka',
    np: 'np',
    np_sender: 'np',
    payments: 'bank',
  }
  sendEvent('open-shops', { shopId, focus: cards[step], isErrand: true })
}

/** A new seller's first steps, on the overview; `fallback` takes its place once they are behind. */
export default function OnboardingChecklist({ fallback }: { fallback?: ReactNode }) {
  const state = useOnboarding().data
  const shopId = useShops().shops?.[0]?.id
  // Anything but a stored 0 means open, so the list starts unfolded on a first visit. The function
  // form reads the storage once, not on every render.
  const [isOpen, setOpen] = useState(() => readText('kx_start_cl_open') !== '0')
  const { write, isRunning } = useWrite()
  const progress = state?.eligible && onboardingProgress(state)
  // Also covers the time before the state arrives and a seller who is not eligible. It must stay
  // below the hooks, which have to run in the same order on each render. Past this line `total` is
  // above zero, so the share below can be divided.
  if (!progress || progress.done >= progress.total) return fallback

  function handleFold() {
    // `isOpen` is still the old value here, so an open list is stored as 0, meaning folded.
    writeText('kx_start_cl_open', isOpen ? '0' : '1')
    setOpen(!isOpen)
  }
  // Neither skipped nor optional steps are suggested. If only such steps are left, there is no
  // `next` and the folded header shows no hint.
  const next = progress.items.find(({ done, skipped, optional }) => !done && !skipped && !optional)
  // An optional step disappears once skipped, unless it is done after all. A required one stays in
  // the list, marked as skipped.
  const items = progress.items.filter(({ optional, skipped, done }) => done || !(optional && skipped))
  // The bar is rounded to whole percents: 3 steps of 7 give 43%. Each skip is written under its
  // step's id, which lets `isRunning` lock the button of that row alone.
  return (
    <section className="checklist" aria-label="Початок роботи">
      <button type="button" aria-expanded={isOpen} onClick={handleFold}>
        <Rocket size={16} aria-hidden />
        <b>Початок роботи</b>
        <span>
          {progress.done}/{progress.total}
        </span>
        <i>
          <i style={{ width: `${Math.round((progress.done / progress.total) * 100)}%` }} />
        </i>
        <span data-next>{!isOpen && next && `Далі: ${next.label}`}</span>
        <ChevronDown size={16} aria-hidden />
      </button>
      <ul hidden={!isOpen}>
        {items.map(({ id, label, done, skipped, optional }) => (
          <li key={id} data-state={done ? 'done' : skipped ? 'skipped' : 'open'}>
            <i>{done && <Check size={12} aria-label="Готово" />}</i>
            <p>
              <span>{label}</span>
              {!done && (optional || skipped) && <small> · {optional ? 'необовʼязково' : 'пропущено'}</small>}
            </p>
            {!done && !skipped && SETUP_STEP_KEYS.includes(id) && (
              <Button
                kind="ghost"
                disabled={isRunning(id)}
                onClick={() => write(() => changeOnboarding({ skip: id }), { key: id })}
              >
                Пропустити
              </Button>
            )}
            {!done && !skipped && (
              <Button onClick={() => openStep(id, state, shopId)}>
                Зробити <ArrowRight size={13} aria-hidden />
              </Button>
            )}
          </li>
        ))}
      </ul>
    </section>
  )
}
