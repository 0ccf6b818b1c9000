/*
 * Takes a new seller from contact details to an account. ContactForm checks the name, phone and
 * kind of seller, records them as a lead and moves to 'credentials'. AccountForm signs up and at
 * once tries to log in, ending in a session or in 'verify-sent'. All steps share one draft, so
 * going back to correct something finds the earlier input in place.
 */
import { KeyRound, Phone, UserRound } from 'lucide-react'
import { logIn } from '@/core/api/signIn'
import { AuthForm, AuthOrDivider, Field, GoogleSignInButton, PasswordField, SentNotice, TextButton } from './AuthParts'
import type { FormProps } from './form'
import { EmailField } from './SignInForms'
import { recordSignupLead, signUp } from './signInData'
import { SELLER_KINDS, SHORTEST_PASSWORD, signupPhone, validateFullName, validateSignupPhone } from './signUpRules'

/**
 * Stands under both signup forms, so that someone with an account can leave at either step.
 */
const HaveAccount = ({ onMode }: Pick<FormProps, 'onMode'>) => (
  <p className="auth-other">
    Вже маєш акаунт? <TextButton onClick={() => onMode('login')}>Увійти</TextButton>
  </p>
)

export function ContactForm({ draft, onChange, attempt, onMode, onStep }: FormProps) {
  const { name, phone, seller } = draft
  // Reports one problem at a time, in the order of the fields. Nothing is recorded until all three
  // answers pass.
  function handleSubmit() {
    // The phone is checked once the name check gives null or undefined.
    const problem = validateFullName(name) ?? validateSignupPhone(phone)
    if (problem) return attempt.fail(problem)
    // The radio buttons are not marked as required, so the browser does not stop an empty choice;
    // this line does.
    if (!seller) return attempt.fail('Оберіть, де ви продаєте')
    // Not awaited: the person moves on without waiting for the answer.
    recordSignupLead(name, phone, seller)
    onStep('credentials')
  }
  return (
    <AuthForm attempt={attempt} onSubmit={handleSubmit} submit="Далі" hasArrow more={<HaveAccount onMode={onMode} />}>
      <Field
        icon={UserRound}
        label="Імʼя та прізвище"
        name="name"
        autoComplete="name"
        placeholder="Ім'я та прізвище"
        required
        value={name}
        onChange={(event) => onChange({ name: event.target.value })}
      />
      <Field
        icon={Phone}
        label="Телефон"
        type="tel"
        name="phone"
        autoComplete="tel"
        placeholder="+380 XX XXX XX XX"
        required
        value={phone}
        onChange={({ target }) => onChange({ phone: signupPhone(target.value) })}
      />
      <div className="auth-sellers" role="radiogroup" aria-labelledby="auth-seller">
        <p id="auth-seller">Де ви продаєте?</p>
        {SELLER_KINDS.map(({ key, label, hint }) => (
          <label key={key}>
            <input
              type="radio"
              name="seller"
              aria-describedby={`auth-seller-${key}`}
              aria-label={label}
              checked={seller === key}
              onChange={() => {
                onChange({ seller: key })
                // Takes away the message about the missing choice as soon as one is made. Typing
                // in the text fields leaves an error standing until the next submit.
                attempt.clear()
              }}
            />
            <span className="auth-seller-mark" />
            <b>{label}</b>
            <small id={`auth-seller-${key}`}>{hint}</small>
          </label>
        ))}
      </div>
    </AuthForm>
  )
}

/**
 * The summary line shows the contact details from the step before, with a way back to change them.
 * The promo code is trimmed on each change, so a pasted ' AB ' is stored as 'AB', and a space
 * typed at the end vanishes at once.
 */
export function AccountForm(props: FormProps) {
  const { draft, onChange, attempt, isShown, onShow, onMode, onStep, onSession } = props
  function handleSubmit() {
    // Stops a short password before signUp is called, whatever the browser's own check of
    // minLength has let through.
    if (draft.password.length < SHORTEST_PASSWORD) return attempt.fail('Мінімум 8 символів')
    return attempt.run(async () => {
      // If this fails, the login below is not tried and attempt.run shows the error. Once it has
      // succeeded the account exists, so a failed login is turned into null: shown as an error, it
      // would look as if the signup had failed.
      await signUp(draft)
      // Some accounts may sign in at once; the others are told to look into their mail.
      const answer = await logIn(draft.email, draft.password).catch(() => null)
      // Asks for a token, not just an answer: null and an answer without a token both lead to the
      // notice about the letter.
      return () => (answer?.token ? onSession(answer) : onStep('verify-sent'))
    })
  }
  return (
    <AuthForm
      attempt={attempt}
      onSubmit={handleSubmit}
      submit="Створити акаунт"
      hasArrow
      more={
        <>
          <AuthOrDivider />
          <GoogleSignInButton disabled={attempt.isBusy} />
          <HaveAccount onMode={onMode} />
        </>
      }
    >
      <p className="auth-summary">
        <span>
          {draft.name.trim()} · {draft.phone.trim()}
        </span>
        <TextButton onClick={() => onStep('contact')}>змінити</TextButton>
      </p>
      <EmailField draft={draft} onChange={onChange} />
      <PasswordField
        name="password"
        placeholder="Пароль (мін. 8 символів)"
        autoComplete="new-password"
        minLength={SHORTEST_PASSWORD}
        value={draft.password}
        onChange={(password) => onChange({ password })}
        isShown={isShown}
        onShow={onShow}
      />
      <Field
        icon={KeyRound}
        label="Промокод"
        name="promo"
        autoComplete="off"
        placeholder="Промокод (необов'язково)"
        value={draft.promo}
        onChange={(event) => onChange({ promo: event.target.value.trim() })}
      />
    </AuthForm>
  )
}

/**
 * Correcting the address goes back to 'credentials', where submitting calls signUp again with the
 * changed draft. Another letter comes by way of the 'forgot' mode, so it is one for setting a new
 * password, as the text tells the person.
 */
export function ConfirmationSent({ draft, onMode, onStep }: FormProps) {
  return (
    <>
      <SentNotice onMode={onMode}>
        Лист підтвердження на дорозі. Перевір <b>{draft.email}</b>, включно зі спамом.
      </SentNotice>
      <p className="auth-other">
        Помилка в адресі? <TextButton onClick={() => onStep('credentials')}>Виправити</TextButton>
        <br />
        Листа немає? <TextButton onClick={() => onMode('forgot')}>Надіслати інший</TextButton> — з новим паролем
      </p>
    </>
  )
}
