import { LogIn } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { impersonateUser } from '../consoleData'
import { Button, focusOnce } from '../consoleParts'
import type { SupportClientRecord } from '../supportThread'
import { saveOwner } from './inboxData'

interface Props {
  threadId: number
  user: SupportClientRecord
}

export const EnterAccountButton = ({ id, email }: { id: number; email: string }) => (
  <Button icon={LogIn} title={`Зайти як ${email}`} onClick={() => impersonateUser({ id, email })}>
    Увійти в кабінет
  </Button>
)

function OwnerForm({ threadId, user, onClose }: Props & { onClose: () => void }) {
  const [email, setEmail] = useState(user.email)
  const { write, isBusy, error } = useWrite({ otherwise: byStatus })
  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    if (await write(() => saveOwner(threadId, email))) onClose()
  }
  return (
    <form className="adm-row adm-wrap" noValidate onSubmit={handleSubmit}>
      <input
        ref={focusOnce}
        type="email"
        className="lg-input adm-in adm-owner-input"
        placeholder="email акаунта"
        aria-label="Email акаунта"
        value={email}
        onChange={({ target }) => setEmail(target.value)}
      />
      <Button type="submit" className="primary" disabled={isBusy || !email.trim()}>
        Зберегти
      </Button>
      <Button onClick={onClose}>Скасувати</Button>
      {error && (
        <span data-ink="negative" role="alert">
          {error}
        </span>
      )}
    </form>
  )
}

export function SupportOwnerPicker({ threadId, user }: Props) {
  const [isOpen, setOpen] = useState(false)
  const owner = user.owner_user_id
  if (isOpen) return <OwnerForm threadId={threadId} user={user} onClose={() => setOpen(false)} />
  return (
    <>
      {owner > 0 && <EnterAccountButton id={owner} email={user.email} />}
      <Button onClick={() => setOpen(true)}>{owner > 0 ? 'Змінити акаунт' : 'Чий це чат?'}</Button>
    </>
  )
}
