/*
 * Sums up the console in five tiles that also act as filters for the user table. Two of them read
 * the server's metrics, while the other three are counted here from the loaded users, so either
 * half can appear before the other. A dash stands for a figure that has not arrived, and a real
 * zero is shown as 0.
 */
import { Radio, Sparkles, Store, UserPlus, Users } from 'lucide-react'
import type { AdminMetricsRecord, AdminUserRecord } from '../adminUser'
import { fmtUsd, isOnline } from '../format'
import { MetricTile } from '../MetricTile'
import { hasStore, ownersAmong, type TileFilter } from './userList'

interface Props {
  metrics: AdminMetricsRecord | undefined
  users: AdminUserRecord[] | undefined
  chosen: TileFilter | null
  onChoose: (tile: TileFilter) => void
}

export function MetricTiles({ metrics, users, chosen, onChoose }: Props) {
  const online = users?.filter((user) => isOnline(user)).length
  // Adds up every loaded account, team members and internal ones included. The tile turns negative
  // only above 50, so exactly 50 keeps the default ink.
  const aiCost = users?.reduce((sum, user) => sum + user.ai_cost_30d, 0)
  const owners = users && ownersAmong(users)
  // Owners outside the internal accounts who have at least one shop but no orders; a missing order
  // count is treated like 0.
  const waiting = owners?.filter((user) => !user.is_internal && user.shops_count > 0 && !user.orders_count).length
  // Spread into a tile, this makes it clickable and marks it when it is the chosen one. Clearing a
  // repeated choice is left to onChoose.
  const filter = (tile: TileFilter) => ({ isSelected: chosen === tile, onClick: () => onChoose(tile) })
  return (
    <div className="adm-metrics">
      <MetricTile
        icon={Radio}
        label="Онлайн зараз"
        value={online ?? '—'}
        sub={users && (online ? 'на сайті' : 'нікого')}
        ink={online ? 'positive' : 'neutral'}
        {...filter('online')}
      />
      <MetricTile
        icon={Users}
        label="Юзерів"
        value={metrics?.total_users ?? '—'}
        sub={metrics && `+${metrics.signups_week} за тиждень`}
        {...filter('all')}
      />
      <MetricTile
        icon={Store}
        label="З магазином"
        value={owners?.filter(hasStore).length ?? '—'}
        sub={owners && `є замовлення · ще ${waiting} без замовлень`}
        color="#0ea5e9"
        {...filter('stores')}
      />
      <MetricTile
        icon={UserPlus}
        label="Сьогодні"
        value={metrics?.signups_today ?? '—'}
        sub={metrics && 'нових'}
        {...filter('today')}
      />
      <MetricTile
        icon={Sparkles}
        label="AI cost · 30д"
        value={users ? fmtUsd(aiCost) : '—'}
        sub="всі юзери"
        ink={aiCost && aiCost > 50 ? 'negative' : undefined}
        {...filter('ai')}
      />
    </div>
  )
}
