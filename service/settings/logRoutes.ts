/*
 * Shows the latest actions in the account, newest first, with the people and programs to filter
 * them by. Entries tied to a shop are shown only to those who may use it, and entries without a
 * shop to every member.
 */
import { mayUseShop } from '@/core/access'
import type { ActionLog, ActionLogActor } from '@/settings/records'
import { field } from '../core/fields'
import { route } from '../core/route'

const SHOWN = 200

export default [
  route(
    'GET /api/action-log',
    { right: 'member', query: { actor_id: field.id().optional() } },
    ({ store, common, user, query }): ActionLog => {
      const readable = store.action
        .all()
        .filter(({ shop_id }) => shop_id === undefined || mayUseShop(user, shop_id))
        .sort((one, other) => other.ts.localeCompare(one.ts) || other.id - one.id)
      // Gathered before the filter by actor and the cut to 200, so the choice of names stays whole
      // whichever one is picked. Since entries run newest first, a name taken from the log is the
      // latest one there.
      const actors = new Map<number, ActionLogActor>()
      for (const { actor_id: id, actor } of readable) {
        if (id === null || actors.has(id)) continue
        const known = common.account.get(id)
        const person = known?.owner === user.owner ? known : undefined
        // A deleted member, and our support, keep the name that the log has of them.
        actors.set(id, { id, name: person ? person.full_name || person.email : actor, owner: id === user.owner })
      }
      return {
        items: readable
          .filter(({ actor_id }) => query.actor_id === undefined || actor_id === query.actor_id)
          .slice(0, SHOWN)
          .map(({ id, entity, summary, actor, ts }) => ({ id, entity, summary, actor, ts })),
        actors: [...actors.values()].sort((one, other) => one.id - other.id),
      }
    },
  ),
]
