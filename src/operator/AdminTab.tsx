/*
 * Lays out the console's main tab: service balances, metric tiles, panels and the user table. The
 * tiles and the table share the view passed in by the parent: pressing a tile changes the view,
 * the table filters by it, and the page scrolls down to the result.
 */
import { useRef } from 'react'
import { useNow } from '@/core/useNow'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { MetricTiles } from './accounts/MetricTiles'
import { UsersCard, type UsersCardProps } from './accounts/UsersCard'
import type { TileFilter } from './accounts/userList'
import type { AdminMetricsRecord } from './adminUser'
import { AdModerationPanel } from './panels/AdModerationPanel'
import { AuditLogPanel } from './panels/AuditLogPanel'
import { ReferralPayoutsPanel } from './panels/ReferralPayoutsPanel'
import { ServiceBalancesPanel } from './panels/ServiceBalancesPanel'
import { SignupLeadsPanel } from './panels/SignupLeadsPanel'
import { ViberNumbersPanel } from './panels/ViberNumbersPanel'

/**
 * Everything except metrics is collected into table and handed to UsersCard whole, so a prop added
 * to UsersCardProps reaches the card without a change here.
 */
export function AdminTab({ metrics, ...table }: UsersCardProps & { metrics: AdminMetricsRecord | undefined }) {
  const { users, view, setView, actions } = table
  const usersCard = useRef<HTMLElement>(null)
  // Time alone takes an account offline, also when no answer changes.
  useNow(10_000)

  // Pressing the chosen tile again clears it: with "online" chosen, "online" gives null and
  // "stores" gives "stores". The segment returns to "all" either way, so an earlier segment does
  // not narrow the tile's result.
  function handleTile(tile: TileFilter) {
    setView((old) => ({ ...old, tile: old.tile === tile ? null : tile, segment: 'all' }))
    // The short delay lets the new view render before the scroll starts. The card may have
    // unmounted by then, hence the optional call.
    setTimeout(() => usersCard.current?.scrollIntoView({ behavior: 'smooth', block: 'start' }), 50)
  }

  return (
    <>
      {/* Outside services are asked for them: they come long after the rows below. */}
      <ReservedPlace name="console">
        <ServiceBalancesPanel />
      </ReservedPlace>
      <MetricTiles metrics={metrics} users={users.data?.users} chosen={view.tile} onChoose={handleTile} />
      <ReservedPlace name="console:panels">
        <ViberNumbersPanel />
        <SignupLeadsPanel onUserClick={(id) => actions.openDrawer('activity', id)} />
      </ReservedPlace>
      <UsersCard ref={usersCard} {...table} />
      <ReferralPayoutsPanel />
      <AdModerationPanel />
      <AuditLogPanel />
    </>
  )
}
