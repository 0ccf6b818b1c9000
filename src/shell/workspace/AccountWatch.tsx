import { useEffect, useState } from 'react'
import { useRead } from '@/core/api/reads'
import { leavePage } from '@/core/leavePage'
import { takeNewRights } from '@/core/rights'
import { isShutOut, storedUser } from '@/core/session'
import { isUserBusy } from '../boot/newBuild'

/** What the owner has just hidden from a member, answers leave out at once: the screens must not go on telling of it. */
const intervalOf = (user: ReturnType<typeof storedUser>) => (user?.is_sub ? 15_000 : 60_000)
const storedRights = () => JSON.stringify(storedUser()?.permissions)
/** Looking for open layers goes through the whole page. */
const AGAIN_MS = 5_000

/** Keeps the account fresh; alone here, so that an answer redraws only what reads it. */
export default function AccountWatch() {
  const { data } = useRead('/api/auth/me', {
    refreshInterval: intervalOf(storedUser()),
    revalidateOnFocus: false,
    revalidateIfStale: false,
  })
  // Blocked while at work: every further answer is a refusal, and only the gate says why.
  const isOut = data !== undefined && isShutOut(data)
  useEffect(() => {
    if (isOut) leavePage()
  }, [isOut])

  const [drawnWith] = useState(storedRights)
  useEffect(() => {
    if (!data || data.id !== storedUser()?.id) return
    // Given or taken while at work. Whoever is in the middle of something finds the new rights with the next screen, and
    // on those that are there as soon as he is done.
    if (JSON.stringify(data.permissions) !== storedRights()) takeNewRights(data)
    if (storedRights() === drawnWith) return
    const leaveOnceFree = () => {
      if (!isUserBusy(document, window)) leavePage()
    }
    leaveOnceFree()
    const timer = setInterval(leaveOnceFree, AGAIN_MS)
    return () => clearInterval(timer)
  }, [data, drawnWith])
  return null
}
