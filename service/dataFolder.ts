import { existsSync } from 'node:fs'
import path from 'node:path'
import { clock, isTestMode } from './core/clock'
import { hearWith } from './core/events'
import { commonOf } from './core/facts'
import { openFiles } from './core/files'
import { openSecrets } from './core/secrets'
import { isDemoAccount } from './core/seed'
import { Records } from './core/store'
import { LISTENERS } from './modules'
import { renewOrders } from './orders/earlierOrders'
import { renewCards } from './stock/earlierCounts'

/** All that the service keeps in one folder: its key, its records and its files. */
export function openDataFolder(folder: string, now = clock.ms): Records {
  const database = path.join(folder, 'kordyx.db')
  openSecrets(folder, !existsSync(database))
  const records = new Records(database, {
    now,
    isDemo: isDemoAccount,
    canRewind: isTestMode,
    renewed: { order: renewOrders, listing: renewCards },
  })
  records.change((open) => openFiles(folder, commonOf(open)))
  hearWith(LISTENERS)
  return records
}
