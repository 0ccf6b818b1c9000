/*
 * Shows the user's picture over their initials and uploads a new one when it is clicked. The
 * account's own picture comes first, then Gravatar, and the initials remain if neither loads.
 */
import { Camera } from 'lucide-react'
import { useEffect, useState } from 'react'
import { errorText, isRefusal } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { GRAVATAR } from '@/core/outside'
import { safePictureSrc } from '@/core/safeLink'
import type { SessionUser } from '@/core/session'
import { uploadAvatar } from './profileData'

const NOT_TAKEN = 'Не вдалося завантажити фото'

/** Nothing where the browser has no digest function, as on an insecure origin. */
function useGravatar(email: string): string | undefined {
  // The email is kept beside the address, so a digest that belongs to an earlier email is not
  // shown for the current one.
  const [found, setFound] = useState<{ email: string; address: string }>()
  useEffect(() => {
    void crypto.subtle?.digest('SHA-256', new TextEncoder().encode(email.trim().toLowerCase())).then((digest) => {
      // Each byte needs two digits: 10 must give `0a`, since a bare `a` would shorten the hash and
      // change the address. With `d=404` Gravatar answers an unknown hash with an error, not a
      // default image.
      const hex = Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('')
      setFound({ email, address: `${GRAVATAR}/avatar/${hex}?s=128&d=404` })
    })
  }, [email])
  return found?.email === email ? found.address : undefined
}

/**
 * Handles its own failures with an alert, so nothing is thrown on to `write`.
 */
async function upload(file: File) {
  try {
    if (!(await uploadAvatar(file))) alert(NOT_TAKEN)
  } catch (problem) {
    alert(isRefusal(problem) ? errorText(problem, NOT_TAKEN) : 'Помилка завантаження')
  }
}

export function AvatarPicker({ me, initials }: { me: SessionUser; initials: string }) {
  const gravatar = useGravatar(me.email)
  const picture = safePictureSrc(me.avatar_url) ?? gravatar
  // Remembers the address that failed, not a plain flag, so a newly uploaded picture at another
  // address is still tried.
  const [missing, setMissing] = useState<string>()
  const { write, isBusy } = useWrite()

  return (
    <label className="profile-avatar" title="Змінити фото профілю" aria-busy={isBusy}>
      {initials}
      {picture && picture !== missing && <img src={picture} alt="" onError={() => setMissing(picture)} />}
      <span>
        <Camera size={12} />
      </span>
      <input
        type="file"
        accept="image/*"
        aria-label="Змінити фото профілю"
        disabled={isBusy}
        onChange={({ target }) => {
          // Taken before the input is cleared, because clearing empties its file list.
          const file = target.files?.[0]
          // Else the same file could not be chosen again.
          target.value = ''
          if (file) void write(() => upload(file))
        }}
      />
    </label>
  )
}
