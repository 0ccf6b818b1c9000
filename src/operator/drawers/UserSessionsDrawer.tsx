/*
 * Lists the sessions of one account in a drawer, a card for each. The drawer reads by user id and
 * Loaded chooses between the list and the empty text. A card names the device from its user agent
 * text and adds the address, request count and times in Kyiv.
 */
import { Monitor, Smartphone, Tablet } from 'lucide-react'
import { entryOf } from '@/core/collections'
import { dotted } from '@/core/format'
import { Loaded } from '@/ui_kit/Loaded'
import type { UserSessionRecord } from '../adminUser'
import type { DrawerProps } from '../consoleActions'
import { fmtKyivDayTime } from '../format'
import { Drawer } from './Drawer'
import { useUserSessions } from './drawerData'
import { describeUserAgent } from './userAgent'

function SessionCard({
  device,
  user_agent,
  browser,
  os,
  ip,
  requests_count,
  started_at,
  last_seen_at,
}: UserSessionRecord) {
  // A device that is neither mobile nor tablet, an absent one included, gets the monitor.
  const Icon = entryOf({ mobile: Smartphone, tablet: Tablet }, device) ?? Monitor
  return (
    <li className="adm-stack">
      <div className="adm-row">
        <Icon size={15} aria-hidden />
        <b className="adm-grow">{describeUserAgent(user_agent) || dotted(browser || 'Browser', os || 'OS')}</b>
        <span className="adm-dim" title="Остання активність (Київ)">
          {fmtKyivDayTime(last_seen_at)}
        </span>
      </div>
      <p className="adm-dim">{dotted(ip, `${requests_count} запитів`, `вхід ${fmtKyivDayTime(started_at)}`)}</p>
      {user_agent && (
        <p className="adm-dim adm-mono adm-cut" title={user_agent}>
          {user_agent}
        </p>
      )}
    </li>
  )
}

export default function UserSessionsDrawer({ userId, userEmail = '', onClose }: DrawerProps) {
  // Read here and not inside Loaded because the subtitle needs the count too. It shows "…" until
  // the data is there, while zero sessions show 0, since ?? replaces only null and undefined.
  const read = useUserSessions(userId)
  return (
    <Drawer title={userEmail} subtitle={`Сесії та пристрої · ${read.data?.sessions.length ?? '…'}`} onClose={onClose}>
      <Loaded
        read={read}
        isEmpty={({ sessions }) => sessions.length === 0}
        empty="Сесій ще немає — юзер не заходив після оновлення."
      >
        {({ sessions }) => (
          <ul className="adm-list">
            {sessions.map((one) => (
              <SessionCard key={one.id} {...one} />
            ))}
          </ul>
        )}
      </Loaded>
    </Drawer>
  )
}
