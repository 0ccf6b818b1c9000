/*
 * Switches two-factor sign-in on or off and shows once what the user must keep. Switching on takes
 * two steps: the server gives a secret, then a code from the authenticator confirms it. Switching
 * off takes a code, and the password where there is one. Whether it is on comes from the parent
 * through `isOn`; the state here covers just the open form, the typed values and the messages.
 */
import { KeyRound } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { selectAtOnce, selectIfActive } from '@/core/selectAtOnce'
import { Button } from '@/ui_kit/Button'
import { CopyButton } from '@/ui_kit/CopyButton'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { Pill } from '@/ui_kit/Pill'
import { CancelButton, LineInput, SectionForm } from '../sectionParts'
import type { SecondFactorSetup } from '../settingsContract'
import { beginSecondFactor, switchOffSecondFactor, switchOnSecondFactor } from './profileData'

/** `hasPassword`: who signs in with Google alone has none to type. */
export function SecondFactor({ isOn, hasPassword }: { isOn: boolean; hasPassword: boolean }) {
  // Null until the server has answered with a secret. The confirming form depends on it, so it
  // opens only then.
  const [setup, setSetup] = useState<SecondFactorSetup | null>(null)
  const [isSwitchingOff, setSwitchingOff] = useState(false)
  const [password, setPassword] = useState('')
  const [code, setCode] = useState('')
  // The success message, kept apart from the forms so that it outlives them.
  const [news, setNews] = useState('')
  /** What opens the account without the phone: the server's spare codes, else the secret, which a new phone takes too. */
  const [toKeep, setToKeep] = useState<readonly string[]>([])
  const { write, isBusy, error, forgetFailure } = useWrite({ otherwise: 'Помилка' })

  // Clears the typed password and code along with the forms, and the last error too, so that a
  // later opening starts empty. It leaves `toKeep` alone: the spare codes must stay on screen
  // after the form that earned them has closed.
  function closeForms(told = '') {
    setSetup(null)
    setSwitchingOff(false)
    setPassword('')
    setCode('')
    setNews(told)
    forgetFailure()
  }
  function handleOpen() {
    setNews('')
    // Switching off opens its form at once, as it needs nothing from the server first. Switching
    // on has to fetch the secret, and a failure there leaves the button in place with the error
    // under it.
    if (isOn) setSwitchingOff(true)
    else void write(async () => setSetup(await beginSecondFactor()))
  }
  async function handleSwitchOn() {
    await write(
      async () => {
        // An answer without spare codes counts as an empty list.
        const { spare_codes = [] } = await switchOnSecondFactor(code)
        // With no spare codes the secret itself is kept, as a list of one. The heading below goes
        // by that length: eight items are announced as codes, a single one as the secret. `setup`
        // is this render's value, so it can still be read here.
        setToKeep(spare_codes.length > 0 ? spare_codes : [setup?.secret || setup?.otpauth_url || ''])
        closeForms('2FA увімкнено')
      },
      { otherwise: 'Невірний код' },
    )
  }
  // Where the account has no password the field is not shown, and an empty string is sent with the
  // code.
  async function handleSwitchOff() {
    if (!(await write(() => switchOffSecondFactor(password, code)))) return
    // The codes kept from switching on belong to the setup that has just ended, so they leave the
    // screen.
    setToKeep([])
    closeForms('2FA вимкнено')
  }
  /** Which of the two was wrong is not told: the one that is typed anew takes the place of what was refused. */
  const refused = error ? selectIfActive : undefined
  // Shared by both forms, which are never shown together. The numeric keyboard is set on the first
  // form alone, because a spare code could not be typed with it.
  const codeField = {
    autoComplete: 'one-time-code',
    value: code,
    onChange: setCode,
  } as const

  return (
    <section className="settings-stack settings-box">
      <h3>
        <KeyRound size={16} />
        Двофакторна автентифікація
        <Pill tone={isOn ? 'positive' : 'neutral'}>{isOn ? 'Увімкнено' : 'Вимкнено'}</Pill>
      </h3>
      {!isOn && setup && (
        <SectionForm onSubmit={handleSwitchOn}>
          <p className="settings-quiet">Додай у застосунок-автентифікатор. Секрет:</p>
          <code className="profile-secret">{setup.secret || setup.otpauth_url}</code>
          <div className="settings-wrap">
            <LineInput
              ref={error ? selectAtOnce : undefined}
              label="6-значний код"
              inputMode="numeric"
              autoFocus
              {...codeField}
            />
            <Button type="submit" size="lg" kind="primary" disabled={isBusy || !code}>
              Підтвердити й увімкнути
            </Button>
          </div>
        </SectionForm>
      )}
      {isOn && isSwitchingOff && (
        <SectionForm className="settings-wrap" onSubmit={handleSwitchOff}>
          {hasPassword && (
            <LineInput
              ref={refused}
              label="Пароль"
              type="password"
              autoComplete="current-password"
              autoFocus
              value={password}
              onChange={setPassword}
            />
          )}
          {/* Whoever has lost the phone types a spare code, which has letters. */}
          <LineInput ref={refused} label="Код 2FA" autoFocus={!hasPassword} {...codeField} />
          <Button
            type="submit"
            size="lg"
            className="settings-danger"
            disabled={isBusy || (hasPassword && !password) || !code}
          >
            Вимкнути
          </Button>
          <CancelButton onClick={() => closeForms()} />
        </SectionForm>
      )}
      {!(isOn ? isSwitchingOff : setup) && (
        <div className="settings-wrap">
          <Button size="lg" kind={isOn ? undefined : 'primary'} disabled={isBusy} onClick={handleOpen}>
            {isOn ? 'Вимкнути' : 'Налаштувати'}
          </Button>
        </div>
      )}
      <ErrorNote error={error} />
      {news && <Note tone="positive">{news}</Note>}
      {toKeep.length > 0 && (
        <div className="settings-stack">
          <b>
            {toKeep.length > 1
              ? 'Резервні коди, кожен діє один раз'
              : 'Секрет: з ним коди показуватиме й новий телефон'}
          </b>
          <code className="profile-secret">{toKeep.join(' ')}</code>
          <p className="settings-quiet">Збережіть: без них і без телефона не увійти.</p>
          <div className="settings-wrap">
            <CopyButton label="Скопіювати" text={toKeep.join('\n')} />
          </div>
        </div>
      )}
    </section>
  )
}
