import { normalizePhoneUa } from '@/core/format'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { addDays, dayStart, kyivDay } from '../core/days'
import type { Seed } from '../core/seed'
import { digits, pick } from '../demo/people'
import { orderIndex } from '../orders/orderIndex'
import { analyseByItself } from './callAi'
import { playCalls, secondsAfter, startCall, talkSeconds } from './callFacts'
import { pbxOf } from './telephonyFacts'

const DAYS = 35
const EXTENSIONS = ['901', '902', '902', '903']
/** By Kyiv's clock: most people call before and after lunch. */
const HOURS = [8, 9, 10, 10, 10, 11, 11, 11, 12, 12, 13, 14, 14, 15, 15, 16, 16, 17, 18, 19]

export const callSeed: Seed = {
  name: 'calls',
  version: 2,
  accounts: ['owner'],
  run: ({ store, now, ago, random }) => {
    const user_ext = { [DEMO_ACCOUNTS.owner]: '901', [DEMO_ACCOUNTS.manager]: '902' }
    const pbx = store.pbx.put({ ...pbxOf(store, 1, 'binotel'), number: '380443334455', user_ext })
    const between = (least: number, most: number) => least + Math.floor(random() * (most - least + 1))
    const orders = orderIndex(store).newestFirst.filter(
      (order) => order.shop_id === 1 && normalizePhoneUa(order.phone) && order.date_created > ago(DAYS + 2),
    )
    const planned: { at: string; asked: Parameters<typeof startCall>[2] }[] = []

    function planCall(at: string) {
      const near = orders.filter(({ date_created }) => Math.abs(Date.parse(date_created) - Date.parse(at)) < 1.5e8)
      const phone = (near.length > 0 && random() < 0.7 && pick(random, near).phone) || `+38067${digits(random, 7)}`
      const talk = {
        phone,
        extension: pick(random, EXTENSIONS),
        answersAfter: between(4, 18),
        talksFor: between(20, 260),
      }
      const fate = random()
      if (fate < 0.6) return planned.push({ at, asked: { direction: 'in', ...talk } })
      if (fate < 0.74) return planned.push({ at, asked: { direction: 'out', ...talk } })
      if (fate < 0.78) return planned.push({ at, asked: { direction: 'out', phone, extension: talk.extension } })
      planned.push({ at, asked: { direction: 'in', phone } })
      if (random() < 0.8)
        planned.push({ at: secondsAfter(at, between(4, 70) * 60), asked: { direction: 'out', ...talk } })
    }
    for (let back = DAYS; back >= 0; back--) {
      const midnight = dayStart(addDays(kyivDay(now), -back))
      for (let left = between(4, 8); left > 0; left--)
        planCall(secondsAfter(midnight, pick(random, HOURS) * 3600 + between(0, 3599)))
    }
    planned.push({ at: ago(0.02), asked: { direction: 'in', phone: orders[2]?.phone ?? '' } })

    const past = planned.filter(({ at }) => at < ago(0.01)).sort((one, other) => one.at.localeCompare(other.at))
    for (const { at, asked } of past) {
      startCall(store, pbx, asked, at)
      playCalls({ store, at: secondsAfter(at, 600) })
    }
    for (const call of store.call.all())
      if (call.direction === 'in' && call.started_at > ago(4) && call.id % 3 === 0)
        analyseByItself(store, call, talkSeconds(call), call.ended_at ?? call.started_at)
  },
}
