/*
 * Signs a user in on the phone by email and password, with a second screen for a confirmation code
 * and a third for a forgotten password. `MobileSignIn` picks the screen from its own state and
 * stays mounted beneath the choice, so the typed email and password are still there after going
 * back. Each screen sends through its own `useWrite`, which supplies the busy state and the error
 * line. Both ways in end by handing a session to `onSignedIn`, which does the rest.
 */
import { Eye, EyeOff } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { askForNewPassword, confirmCode, logIn } from '@/core/api/signIn'
import { useWrite } from '@/core/api/useWrite'
import { selectAtOnce } from '@/core/selectAtOnce'
import type { SignedIn } from '@/core/session'
import { ErrorLine, PrimaryButton, RoundButton } from '../controls'
import './session.css'

/**
 * Spread last into the inputs, so that the keyboard neither capitalises nor corrects what has to
 * match letter for letter.
 */
const AS_TYPED = { autoCapitalize: 'off', autoCorrect: 'off', autoComplete: 'off', spellCheck: false }

type OnSignedIn = (session: SignedIn) => unknown

export function MobileSignIn({ onSignedIn }: { onSignedIn: OnSignedIn }) {
  const [email, setEmail] = useState('')
  const [password, setPassword] = useState('')
  const [challenge, setChallenge] = useState('')
  // `ResetScreen` shows only while this is set and no challenge is pending, for the challenge is
  // looked at first.
  const [isResetOpen, setResetOpen] = useState(false)
  const { write, isBusy, error, forgetFailure } = useWrite({ otherwise: 'Помилка входу' })

  async function submitLogin() {
    const answer = await logIn(email, password)
    // With a second factor there is no session yet, just a token that `CodeScreen` sends along
    // with the code. Without one, `onSignedIn` is awaited so that its failure too, such as a
    // browser that refuses to store the session, reaches the error line.
    if (answer.need_2fa) setChallenge(answer.challenge_token)
    else await onSignedIn(answer)
  }
  function handleForgot() {
    // The form comes back with the same `useWrite`, so without this a failed sign-in would still
    // be reported after a visit to the reset screen.
    forgetFailure()
    setResetOpen(true)
  }

  if (challenge) return <CodeScreen challenge={challenge} onSignedIn={onSignedIn} onBack={() => setChallenge('')} />
  if (isResetOpen) return <ResetScreen email={email} onEmail={setEmail} onBack={() => setResetOpen(false)} />
  return (
    <GateForm onSubmit={() => write(submitLogin)}>
      <img src="/app-logo-cutout.png" alt="" width={132} height={132} />
      <h1>Kordyx</h1>
      <p>Увійди тим самим акаунтом, що на сайті</p>
      <EmailField value={email} onChange={setEmail} />
      <PasswordField value={password} onChange={setPassword} />
      <button type="button" className="ph-link ph-forgot" onClick={handleForgot}>
        Забули пароль?
      </button>
      <ErrorLine>{error}</ErrorLine>
      <PrimaryButton type="submit" disabled={!email || !password} isBusy={isBusy} busyLabel="Вхід…">
        Увійти
      </PrimaryButton>
    </GateForm>
  )
}

function GateForm({ onSubmit, children }: { onSubmit: () => unknown; children: ReactNode }) {
  return (
    <form
      className="ph-gate"
      data-dark
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page, losing all
        // that was typed.
        event.preventDefault()
        onSubmit()
      }}
    >
      {children}
    </form>
  )
}

interface FieldProps {
  value: string
  onChange: (text: string) => void
}

const EmailField = ({ value, onChange }: FieldProps) => (
  <input
    className="ph-input"
    name="kordyx-native-email"
    inputMode="email"
    placeholder="Email"
    aria-label="Email"
    value={value}
    onChange={(event) => onChange(event.target.value)}
    {...AS_TYPED}
  />
)

/**
 * The input has no `type="password"`: hiding is left to the styles, through `data-hidden`. That
 * attribute is absent, not `false`, while the text is shown. Toggling changes the `key`, so the
 * input is built anew; the text survives because it lives in the parent's state.
 */
function PasswordField({ value, onChange }: FieldProps) {
  const [isShown, setShown] = useState(false)
  return (
    <div className="ph-password">
      <input
        // An iPhone keeps drawing discs in a field that has had them.
        key={String(isShown)}
        className="ph-input"
        name="kordyx-native-password"
        placeholder="Пароль"
        aria-label="Пароль"
        data-hidden={!isShown || undefined}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        {...AS_TYPED}
      />
      <RoundButton label={isShown ? 'Приховати пароль' : 'Показати пароль'} onPress={() => setShown(!isShown)}>
        {isShown ? <Eye size={20} aria-hidden /> : <EyeOff size={20} aria-hidden />}
      </RoundButton>
    </div>
  )
}

const BackButton = ({ onBack }: { onBack: () => void }) => (
  <button type="button" className="ph-link" onClick={onBack}>
    Назад до входу
  </button>
)

interface CodeProps {
  challenge: string
  onSignedIn: OnSignedIn
  onBack: () => void
}
function CodeScreen({ challenge, onSignedIn, onBack }: CodeProps) {
  // Kept outside the input, which is replaced when `isSpare` turns on. The replacement gets the
  // other `inputMode`, and `autoFocus` puts the cursor in it again.
  const [code, setCode] = useState('')
  // A spare code has letters, which the keyboard for numbers lacks.
  const [isSpare, setSpare] = useState(false)
  // After a failure the input also gets `selectAtOnce` as its `ref`, so that the wrong code can be
  // typed over.
  const { write, isBusy, error } = useWrite({ otherwise: 'Невірний код' })
  // The challenge goes with every attempt, so a mistyped code can be corrected without entering
  // the password again. `onSignedIn` is chained, so its failure appears here as well.
  const submitTwoFactorCode = () => confirmCode(challenge, code).then(onSignedIn)
  return (
    <GateForm onSubmit={() => write(submitTwoFactorCode)}>
      <h1>Код підтвердження</h1>
      <p>
        Введи 6-значний код з застосунку-автентифікатора (або{' '}
        <button type="button" className="ph-link" onClick={() => setSpare(true)}>
          резервний код
        </button>
        ).
      </p>
      <input
        key={String(isSpare)}
        ref={error ? selectAtOnce : undefined}
        // biome-ignore lint/a11y/noAutofocus: it is all that this screen asks for
        autoFocus
        className="ph-input ph-code"
        inputMode={isSpare ? 'text' : 'numeric'}
        placeholder="000000"
        aria-label="Код підтвердження"
        value={code}
        onChange={(event) => setCode(event.target.value)}
        {...AS_TYPED}
      />
      <ErrorLine>{error}</ErrorLine>
      <PrimaryButton type="submit" disabled={!code.trim()} isBusy={isBusy} busyLabel="Перевірка…">
        Підтвердити
      </PrimaryButton>
      <BackButton onBack={onBack} />
    </GateForm>
  )
}

interface ResetProps {
  email: string
  onEmail: (text: string) => void
  onBack: () => void
}

function ResetScreen({ email: typed, onEmail, onBack }: ResetProps) {
  // `onEmail` writes to the parent, so this changes with the first letter typed. `isAsking` is
  // therefore fixed on mount: derived from `email` on each render, it would take the field away
  // after one character.
  const email = typed.trim()
  /** Who comes without an address types it here. */
  const [isAsking] = useState(!email)
  const [isSent, setSent] = useState(false)
  const { write, isBusy, error, setError } = useWrite({ otherwise: 'Не вдалось надіслати лист' })
  // An empty or blank address is answered on the spot without a request. Otherwise the result of
  // `write` decides whether the confirmation replaces the form; after a failure the form stays,
  // with its error.
  async function sendResetLink() {
    if (email) setSent(await write(() => askForNewPassword(email)))
    else setError('Спершу введи email вище')
  }
  if (isSent)
    return (
      <main className="ph-gate" data-dark>
        <h1>Лист надіслано</h1>
        <p>Перевір пошту {email} — там посилання для встановлення нового пароля.</p>
        <BackButton onBack={onBack} />
      </main>
    )
  return (
    <GateForm onSubmit={sendResetLink}>
      <h1>Відновлення пароля</h1>
      <p>Надішлемо посилання для скидання на {isAsking ? 'вказаний email' : email}.</p>
      {isAsking && <EmailField value={typed} onChange={onEmail} />}
      <ErrorLine>{error}</ErrorLine>
      <PrimaryButton type="submit" isBusy={isBusy} busyLabel="Надсилаю…">
        Надіслати посилання
      </PrimaryButton>
      <BackButton onBack={onBack} />
    </GateForm>
  )
}
