import { useEffect, useRef } from 'react'
import { useRead } from '@/core/api/reads'
import { leavePage } from '@/core/leavePage'
import { isShutOut, storedUser } from '@/core/session'
import { writeJson } from '@/core/storage'
import { isUserBusy } from '../boot/newBuild'

/** Keeps the account fresh; alone here, so that an answer redraws only what reads it. */
export default function AccountWatch() {
  const { data } = useRead('/api/auth/me', {
    refreshInterval: 60_000,
    revalidateOnFocus: false,
    revalidateIfStale: false,
  })
  // Blocked while at work: every further answer is a refusal, and only the gate says why.
  const isOut = data !== undefined && isShutOut(data)
  useEffect(() => {
    if (isOut) leavePage()
  }, [isOut])

  const known = useRef<string>(undefined)
  useEffect(() => {
    const before = known.current
    known.current = JSON.stringify(data?.permissions)
    if (!data || !before || before === known.current || data.id !== storedUser()?.id) return
    // Given or taken while at work. Whoever is in the middle of something finds the new rights with the next screen.
    writeJson('kordyx_user', data)
    if (!isUserBusy(document, window)) leavePage()
  }, [data])
  return null
}
