import { useEffect } from 'react'
import '@/core/beforeReload'
import { useOutage } from '@/core/api/useOutage'
import { clockOf } from '@/core/time'
import SyncErrorBanner from '../sync/SyncErrorBanner'
import { useSync } from '../sync/sync'
import './Troubles.css'

/**
 * What goes wrong between the workspace and its server. An outage has one calm line: the screens keep their last answers,
 * and would pass for up to date. All this is loaded before it is needed, since nothing loads then.
 */
export default function Troubles() {
  const since = useOutage()
  const { forgetError } = useSync()
  // It ends with the outage that it came from.
  useEffect(() => (since === null ? undefined : forgetError), [since, forgetError])
  if (since === null) return <SyncErrorBanner />
  return (
    <p className="outage" role="status">
      Немає звʼязку · дані на {clockOf(new Date(since))}
    </p>
  )
}
