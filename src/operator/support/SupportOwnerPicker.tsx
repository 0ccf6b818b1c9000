/*
 * Ties a guest's chat to an account by email and offers to enter the account once there is one.
 * The picker shows either its buttons or the form. The typed email is kept per thread, and its
 * presence is also what reopens the form after the operator has been away. Saving and cancelling
 * both drop it, so the form does not come back by itself afterwards.
 */
import { LogIn } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { readKept } from '@/core/kept'
import { useKept } from '@/core/useKept'
import { impersonateUser } from '../consoleData'
import { Button, focusOnce } from '../consoleParts'
import type { SupportClientRecord } from '../supportThread'
import { saveOwner } from './inboxData'

interface Props {
  threadId: number
  user: SupportClientRecord
}

/**
 * Needs just an id and an email, so it serves both the owner of a guest chat and a client who has
 * an account.
 */
export const EnterAccountButton = ({ id, email }: { id: number; email: string }) => (
  <Button icon={LogIn} title={`Зайти як ${email}`} onClick={() => impersonateUser({ id, email })}>
    Увійти в кабінет
  </Button>
)

const keyOf = (threadId: number) => `support-owner:${threadId}`

function OwnerForm({ threadId, user, onClose }: Props & { onClose: () => void }) {
  // Starts from the email already on the record unless a typed one was kept for this thread.
  const [email, setEmail, dropEmail] = useKept(keyOf(threadId), user.email)
  const { write, isBusy, error } = useWrite({ otherwise: byStatus })
  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    // The kept email is dropped only after saveOwner has succeeded. On failure it remains, write
    // gives no truthy result, and the form stays open with the error.
    const save = async () => {
      await saveOwner(threadId, email)
      dropEmail(email)
    }
    if (await write(save)) onClose()
  }
  function handleCancel() {
    dropEmail()
    onClose()
  }
  // The browser's own email check is switched off by noValidate, so here the form asks only that
  // the field is not blank.
  return (
    <form className="adm-row adm-wrap" noValidate onSubmit={handleSubmit}>
      <input
        ref={focusOnce}
        type="email"
        className="lg-input adm-in adm-owner-input"
        placeholder="email акаунта"
        aria-label="Email акаунта"
        // Of a guest it is no email yet, and another one takes its place; half a one stays.
        data-replaced={email === user.email}
        value={email}
        onChange={({ target }) => setEmail(target.value)}
      />
      <Button type="submit" className="primary" disabled={isBusy || !email.trim()}>
        Зберегти
      </Button>
      <Button onClick={handleCancel}>Скасувати</Button>
      {error && (
        <span data-ink="negative" role="alert">
          {error}
        </span>
      )}
    </form>
  )
}

export function SupportOwnerPicker({ threadId, user }: Props) {
  // Read once, on mounting. The comparison is with undefined, so a kept email that was emptied
  // reopens the form too.
  const [isOpen, setOpen] = useState(() => readKept(keyOf(threadId)) !== undefined)
  // Only a number above zero stands for an account; otherwise there is nothing to enter, and the
  // button asks whose chat it is.
  const owner = user.owner_user_id
  if (isOpen) return <OwnerForm threadId={threadId} user={user} onClose={() => setOpen(false)} />
  return (
    <>
      {owner > 0 && <EnterAccountButton id={owner} email={user.email} />}
      <Button onClick={() => setOpen(true)}>{owner > 0 ? 'Змінити акаунт' : 'Чий це чат?'}</Button>
    </>
  )
}
