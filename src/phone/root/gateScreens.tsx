/*
 * Draws what stands in place of the main screen when the shops can't be read, the account is shut
 * out or no shop is connected. The screens keep no state: SignedInPhone picks one and hands in its
 * text and its retry. They all end in the same ways out, since the app's menu can't be reached
 * from them.
 */
import { CircleAlert, LockKeyhole, Store } from 'lucide-react'
import { SITE_ORIGIN, SUPPORT_EMAIL } from '@/core/ownPages'
import { ADMIN_BLOCK_DEFAULT_NOTE } from '@/core/session'
import { PrimaryButton } from '../controls'
import { openExternal } from '../native'
import { actedForEmail, leaveImpersonation, phoneLogout } from '../session/phoneSession'

/** There is no menu here: an operator who acts as the user needs his way back too. */
function WaysOut() {
  // Empty unless somebody acts for a user; then leaving that role and signing out are offered side
  // by side.
  const email = actedForEmail()
  return (
    <>
      {email && (
        <button type="button" className="ph-link" onClick={leaveImpersonation}>
          Ви як {email} · Вийти
        </button>
      )}
      <button type="button" className="ph-link" onClick={phoneLogout}>
        Вийти
      </button>
    </>
  )
}

export const ErrorScreen = ({ text, onRetry }: { text: string; onRetry: () => void }) => (
  <main className="ph-gate">
    <CircleAlert size={40} strokeWidth={1.5} aria-hidden />
    <p role="alert">Помилка: {text}</p>
    <PrimaryButton onClick={onRetry}>Спробувати ще</PrimaryButton>
    <WaysOut />
  </main>
)

/**
 * An empty note falls back to the default text too, which ?? would not do.
 */
export const BlockedScreen = ({ note }: { note?: string | null }) => (
  <main className="ph-gate">
    <LockKeyhole size={40} strokeWidth={1.5} aria-hidden />
    <h1>Доступ тимчасово обмежено</h1>
    <p>{note || ADMIN_BLOCK_DEFAULT_NOTE}</p>
    <PrimaryButton onClick={() => openExternal(`mailto:${SUPPORT_EMAIL}`)}>Написати в підтримку</PrimaryButton>
    <WaysOut />
  </main>
)

/**
 * SignedInPhone passes a reread of the API as onReload, so a newly connected shop replaces this
 * screen without a restart.
 */
export const NoShopScreen = ({ onReload }: { onReload: () => void }) => (
  <main className="ph-gate">
    <Store size={40} strokeWidth={1.5} aria-hidden />
    <h1>Магазин ще не підключено</h1>
    <p>
      Підключіть ФОП і маркетплейс (Prom, Розетка тощо) на сайті {new URL(SITE_ORIGIN).host} — після цього тут
      зʼявляться замовлення.
    </p>
    <PrimaryButton onClick={() => openExternal(SITE_ORIGIN)}>Підключити на сайті</PrimaryButton>
    <button type="button" className="ph-link" onClick={onReload}>
      Я підключив — оновити
    </button>
    <WaysOut />
  </main>
)
