/*
 * Asks for confirmation before an account is blocked or unblocked, with the direction taken from
 * the record. Blocking needs a text, which the client will see; unblocking shows the text in force
 * and when the block began. Submitting goes through useWrite, whose failure is shown in the
 * dialog.
 */
import { Lock, LockOpen } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { ADMIN_BLOCK_DEFAULT_NOTE } from '@/core/session'
import { TextAreaField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import type { AdminUserRecord } from '../adminUser'
import { failureText } from '../consoleData'
import { fmtShortDate } from '../format'
import { blockUser, unblockUser } from './accountData'

export function BlockAccountDialog({ user, onClose }: { user: AdminUserRecord; onClose: () => void }) {
  // Starts from the default text, so blocking can be submitted without typing. When unblocking it
  // is neither shown nor sent.
  const [note, setNote] = useState(ADMIN_BLOCK_DEFAULT_NOTE)
  const { write, failure } = useWrite()
  // The note itself is the block mark: null or an empty string means not blocked. That is why
  // canSubmit refuses a note of spaces only, and why the text is trimmed before it is sent.
  const isBlocked = Boolean(user.admin_block_note)
  const [Icon, verb] = isBlocked ? [LockOpen, 'Розблокувати'] : [Lock, 'Заблокувати']
  return (
    <FormDialog
      icon={Icon}
      title={isBlocked ? 'Розблокувати акаунт' : 'Заблокувати акаунт'}
      subtitle={user.email}
      maxWidth={480}
      zIndex={2100}
      submitLabel={
        <>
          <Icon size={15} aria-hidden /> {verb}
        </>
      }
      isDanger={!isBlocked}
      canSubmit={isBlocked || note.trim() !== ''}
      error={failure && failureText(failure)}
      onSubmit={() => write(() => (isBlocked ? unblockUser(user.id) : blockUser(user.id, note.trim())))}
      onClose={onClose}
    >
      {isBlocked ? (
        <>
          <p>Зараз клієнт бачить:</p>
          <p className="adm-box adm-lines">{user.admin_block_note}</p>
          {user.admin_blocked_at && <p className="adm-dim">Заблоковано {fmtShortDate(user.admin_blocked_at)}</p>}
        </>
      ) : (
        <TextAreaField
          label="Клієнт і його працівники не зможуть працювати в кабінеті — побачать цей текст і чат підтримки."
          rows={4}
          value={note}
          onChange={setNote}
        />
      )}
    </FormDialog>
  )
}
