/*
 * Lays out the support inbox: the list of threads and, beside it or on a phone in a layer above
 * it, the chosen conversation. The parent owns the selected id, and both the list and the close
 * action change it through setSelectedId. The thread view reports back through threads.mutate, so
 * the list can follow what happens in the conversation. An open correction is held here and handed
 * down.
 */
import { MessagesSquare } from 'lucide-react'
import { useState } from 'react'
import { useIsMobile } from '@/core/useIsMobile'
import type { AdminUserRecord } from '../adminUser'
import type { AdminRead } from '../consoleData'
import { Layer } from '../consoleParts'
import type { SupportThreads } from '../supportThread'
import type { Correction } from './MessageBubble'
import { SupportThreadList } from './SupportThreadList'
import { SupportThreadView } from './SupportThreadView'
import { useFitHeight } from './useFitHeight'
import './support.css'

interface Props {
  threads: AdminRead<SupportThreads>
  users: AdminUserRecord[]
  /**
   * Null means that no conversation is open.
   */
  selectedId: number | null
  setSelectedId: (id: number | null) => void
}

export default function SupportInbox({ threads, users, selectedId, setSelectedId }: Props) {
  const isMobile = useIsMobile()
  const { ref, height } = useFitHeight()
  // Kept here, since it outlives a change of thread.
  const [correction, setCorrection] = useState<Correction | null>(null)
  const close = () => setSelectedId(null)
  // The key mounts a new view for another thread, so nothing held in the old one carries over.
  // Tags are gathered from the whole list without repeats: ['a', 'b'] and ['b'] give a and b, and
  // before the list has loaded the result is empty.
  const thread = selectedId !== null && (
    <SupportThreadView
      key={selectedId}
      userId={selectedId}
      allTags={[...new Set(threads.data?.threads.flatMap(({ tags }) => tags))]}
      correcting={{ correction, setCorrection }}
      onBack={isMobile ? close : undefined}
      onChanged={threads.mutate}
    />
  )
  // The list stays mounted under the phone's layer, so a typed search is still there after closing
  // the conversation.
  return (
    <div ref={ref} className="kx-card adm-panes adm-inbox" style={{ height }}>
      <SupportThreadList read={threads} users={users} selectedId={selectedId} onSelect={setSelectedId} />
      {isMobile
        ? thread && (
            <Layer label="Розмова" className="" onClose={close}>
              {thread}
            </Layer>
          )
        : thread || (
            <div className="adm-pane">
              <p className="adm-centre">
                <MessagesSquare size={28} aria-hidden /> Оберіть розмову зліва
              </p>
            </div>
          )}
    </div>
  )
}
