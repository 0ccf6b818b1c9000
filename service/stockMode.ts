import { refuse, route } from './route'

export default [
  /** One stock for all marketplaces, or each card its own. */
  route<{ enable?: unknown }>(
    'POST /api/master-stock/sync-confirm',
    ({ body: { enable }, common, user }) => {
      const owner = common.account.get(user.owner)
      if (typeof enable !== 'boolean' || !owner) return refuse(400, 'Оберіть, як вести залишки')
      common.account.put({ ...owner, stock_sync_enabled: enable, stock_mode_chosen: true })
      return { ok: true }
    },
    { right: 'owner' },
  ),
]
