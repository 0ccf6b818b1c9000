/*
 * Covers the screen until the phone has confirmed its owner. The check starts by itself once on
 * mount, and the button repeats it after a refusal or a dismissal; the link leads to the password
 * instead.
 */
import { LockKeyhole } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { ErrorLine, PrimaryButton } from '../controls'
import { haptic } from '../native'
import { Cover } from './Cover'
import { verifyBiometric } from './lock'

interface Props {
  label: string
  onUnlock: () => void
  onSignOut: () => void
}

export function BiometricLockScreen({ label, onUnlock, onSignOut }: Props) {
  const { write, error } = useWrite()
  // `onUnlock` runs only when the check resolves. A rejection skips it and ends up in `error`, so
  // the screen stays closed and shows the line above the button.
  const prompt = () => write(() => verifyBiometric(label).then(onUnlock))
  const promptByItself = useEffectEvent(prompt)
  // The empty list keeps a new `label` or callback from prompting again, while the effect event
  // still sees the latest of both.
  useEffect(() => void promptByItself(), [])

  function handleUnlock() {
    haptic()
    void prompt()
  }
  return (
    <Cover>
      <main className="ph-gate" data-dark>
        <LockKeyhole size={40} strokeWidth={1.5} aria-hidden />
        <h1>Kordyx заблоковано</h1>
        <ErrorLine>{error && `${label} не підтверджено`}</ErrorLine>
        <PrimaryButton onClick={handleUnlock}>Розблокувати · {label}</PrimaryButton>
        <button type="button" className="ph-link" onClick={onSignOut}>
          Вийти й увійти паролем
        </button>
      </main>
    </Cover>
  )
}
