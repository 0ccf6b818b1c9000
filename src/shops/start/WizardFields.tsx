/*
 * Holds the inputs and the submit button of the wizard in which a new seller connects a shop. What
 * is typed goes into the wizard's draft through set and comes back from it as the value, so the
 * fields keep no text of their own. The path chosen in the wizard decides the labels and
 * placeholders, and whether the button may be pressed. Opening the marketplace's cabinet also sets
 * a flag in the draft, on which the token field relies.
 */
import { ArrowRight, Check, ShieldCheck, SquareArrowOutUpRight } from 'lucide-react'
import { type ComponentProps, type ReactNode, useEffect, useRef } from 'react'
import { KEY_PREFIXES } from '@/core/outside'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { GradientSpinner } from '@/ui_kit/spinners'
import { foreignKeyText } from '../credentials'
import { ShownPassword } from '../ShownPassword'
import type { Wizard } from './useWizard'
import { ENGINES, isComplete, isSite, tokenMarketOf } from './wizard'

interface Props {
  wizard: Wizard
}
type TextKey = 'name' | 'login' | 'address' | 'firstKey'

/**
 * The order of the props matters: a caller's attributes come after the class, autoComplete and
 * spellCheck and can replace them, but before the label, value and onChange, which they cannot.
 */
function Text({
  wizard,
  field,
  placeholder,
  ...attributes
}: Props & { field: TextKey; placeholder: string } & ComponentProps<'input'>) {
  return (
    <input
      className="lg-input"
      autoComplete="off"
      spellCheck={false}
      {...attributes}
      aria-label={placeholder}
      placeholder={placeholder}
      value={wizard.draft[field]}
      onChange={(event) => wizard.set({ [field]: event.target.value })}
    />
  )
}

export const NameField = ({ wizard }: Props) => (
  <Text wizard={wizard} field="name" placeholder="Назва магазину, напр. ФОП Лис (необовʼязково)" />
)

/** Whoever comes back from the marketplace's cabinet has the token at hand: it can be pasted at once. */
export function TokenField({ wizard }: Props) {
  const field = useRef<HTMLInputElement>(null)
  const { draft, path, message } = wizard
  // A token of any length, even a single space, ends the waiting. Where NO_AUTO_KEYBOARD is set
  // the field never takes the focus by itself.
  const awaitsToken = draft.isCabinetOpen && !draft.token && !NO_AUTO_KEYBOARD
  // The window's focus event comes when the seller returns from the cabinet's tab. The cleanup
  // runs as soon as the token is there, so a later return does not pull the cursor out of another
  // field.
  useEffect(() => {
    if (!awaitsToken) return
    const focus = () => field.current?.focus()
    window.addEventListener('focus', focus)
    return () => window.removeEventListener('focus', focus)
  }, [awaitsToken])

  const market = tokenMarketOf(path)
  // A market with a wrongForm of its own skips this check. The hint also gives way to a message
  // from the wizard, so the two are not shown together.
  const foreign = market?.wrongForm ? null : foreignKeyText(draft.token)
  return (
    <>
      <input
        ref={field}
        className="lg-input start-token"
        autoComplete="off"
        autoCapitalize="off"
        spellCheck={false}
        aria-label={`Токен ${market?.label}`}
        aria-invalid={Boolean(foreign)}
        placeholder={market?.placeholder}
        value={draft.token}
        onChange={(event) => wizard.set({ token: event.target.value })}
      />
      {foreign && !message && <p className="start-message">{foreign}</p>}
    </>
  )
}

export const Reassurance = () => (
  <p className="start-safe">
    <ShieldCheck size={15} strokeWidth={1.9} />
    Токен — це пропуск лише для Kordyx, пароль ми не бачимо, відкликати можна будь-коли
  </p>
)

/**
 * The click sets the flag that TokenField waits for and takes the 'selected' look off the link. It
 * does not prevent the default, so the cabinet still opens in a new tab.
 */
export const CabinetLink = ({ wizard, href, children }: Props & { href: string; children: ReactNode }) => (
  <ButtonLink
    size="lg"
    kind={wizard.draft.isCabinetOpen ? undefined : 'selected'}
    className="start-cabinet"
    href={href}
    target="_blank"
    rel="noreferrer"
    onClick={() => wizard.set({ isCabinetOpen: true })}
  >
    {children}
    <SquareArrowOutUpRight size={14} strokeWidth={2} />
  </ButtonLink>
)

/**
 * ShownPassword hands over the text itself, not an event as the plain input does.
 */
const Password = ({ wizard, field, placeholder }: Props & { field: 'password' | 'secondKey'; placeholder: string }) => (
  <ShownPassword
    aria-label={placeholder}
    placeholder={placeholder}
    value={wizard.draft[field]}
    onChange={(text) => wizard.set({ [field]: text })}
  />
)

export const LoginFields = ({ wizard }: Props) => (
  <div className="start-pair">
    <Text wizard={wizard} field="login" placeholder="Логін (email кабінету)" inputMode="email" autoCapitalize="off" />
    <Password wizard={wizard} field="password" placeholder="Пароль" />
  </div>
)

export const AddressField = ({ wizard, placeholder }: Props & { placeholder: string }) => (
  <Text wizard={wizard} field="address" placeholder={placeholder} inputMode="url" autoCapitalize="off" />
)

/**
 * Both engines share firstKey and secondKey: for 'woo' they end up as consumer key and secret, for
 * 'magento' as API user and key. Any path but 'woo' gets the user name wording.
 */
export function SiteFields({ wizard }: Props) {
  const isWoo = wizard.path === 'woo'
  const first = isWoo ? `${KEY_PREFIXES.wooKey}… (перший ключ)` : 'Імʼя користувача'
  const second = isWoo ? `${KEY_PREFIXES.wooSecret}… (другий ключ)` : 'Ключ цього користувача'
  return (
    <>
      <AddressField wizard={wizard} placeholder="https://myshop.com.ua" />
      <Text wizard={wizard} field="firstKey" placeholder={first} />
      <Password wizard={wizard} field="secondKey" placeholder={second} />
      <Reassurance />
    </>
  )
}

/**
 * Only paths whose button does not read "connect such and such"; for the rest ActionBlock puts the
 * label together.
 */
const LABELS: Partial<Record<Wizard['path'], string>> = {
  none: 'Почати і додати товари',
  opencart: 'Створити і попросити модуль',
  olx: 'Увійти в OLX',
}
export function ActionBlock({ wizard }: Props) {
  const { path, draft, isBusy, message } = wizard
  // The fixed label is tried first, then the engine's name for a site, then the token market's
  // accusative. A path with none of these would leave the verb alone.
  const label =
    LABELS[path] ?? `Підключити ${isSite(path) ? ENGINES[path].label : (tokenMarketOf(path)?.accusative ?? '')}`
  // Worked out anew on each render, so the button follows the typing. A successful message
  // disables it as well, which keeps a connected form from being sent twice.
  const isReady = isComplete(path, draft)
  // On a phone it would stay unseen beneath the bar at the end of the screen.
  const news = useRef<HTMLParagraphElement>(null)
  // The paragraph is in the page even without a message, so the ref is already set when the text
  // arrives, and its status role lets screen readers announce the change.
  useEffect(() => {
    if (message) bringIntoView(news.current)
  }, [message])
  return (
    <div className="start-action">
      <Button
        type="submit"
        size="lg"
        kind="primary"
        isBusy={isBusy}
        busyLabel={
          <>
            <GradientSpinner size={15} />
            {path === 'none' || path === 'opencart' ? 'Створюю…' : 'Перевіряю…'}
          </>
        }
        data-done={message?.ok}
        disabled={message?.ok || !isReady}
      >
        {message?.ok ? (
          <>
            <Check size={16} strokeWidth={2.4} />
            Підключено
          </>
        ) : (
          <>
            {label}
            {path === 'none' && <ArrowRight size={16} strokeWidth={2} />}
          </>
        )}
      </Button>
      <p ref={news} className="start-message" role="status" data-ok={message?.ok}>
        {message?.text}
      </p>
    </div>
  )
}
