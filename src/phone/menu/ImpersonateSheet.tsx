/*
 * Lists all users, narrows them by what is typed and enters the account of the one that is tapped.
 * The user's id serves as the key of the write, so only the tapped row shows progress while
 * `isBusy` holds back a second entry from the others.
 */
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { matches } from '@/core/search'
import { mayReload } from '@/core/unsaved'
import { BottomSheet } from '../BottomSheet'
import { ErrorLine, SearchField, Waiting } from '../controls'
import { haptic } from '../native'
import { enterImpersonation } from '../session/phoneSession'
import { useAllUsers } from './menuData'

export function ImpersonateSheet({ onClose }: { onClose: () => void }) {
  const { users, error: readError, reload } = useAllUsers()
  const [typed, setTyped] = useState('')
  const { write, isBusy, isRunning, error } = useWrite({ staysBusy: true })
  // Stays undefined until the users have come, which shows the waiting state; an empty array means
  // that nobody matches. The id is searched along with the email.
  const found = users?.filter(({ id, email }) => matches(typed, email, id))

  function handleEnter(id: number) {
    haptic()
    // The order matters: `mayReload` is asked only when no entry is under way, so a tap during one
    // does not ask about unsaved work again.
    if (!isBusy && mayReload()) void write(() => enterImpersonation(id), { key: id })
  }
  return (
    <BottomSheet isTall title="Увійти як юзер" className="ph-impersonate" onClose={onClose}>
      <div className="ph-stack">
        <SearchField autoFocus placeholder="Пошук за email…" value={typed} onChange={setTyped} />
        <ErrorLine>{error}</ErrorLine>
        {!found && <Waiting error={readError} onRetry={reload} />}
        {found?.map(({ id, email, shops_count = 0 }) => (
          <button key={id} type="button" className="ph-row" disabled={isRunning(id)} onClick={() => handleEnter(id)}>
            <span className="ph-grow ph-lines">
              <b className="ph-cut">{email}</b>
              <small>
                #{id} · {shops_count} {shops_count === 1 ? 'ФОП' : 'ФОПів'}
              </small>
            </span>
            <span className="ph-pill">{isRunning(id) ? '…' : 'Увійти'}</span>
          </button>
        ))}
      </div>
    </BottomSheet>
  )
}
