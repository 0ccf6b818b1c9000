/*
 * Fills the operator's desk with sample sellers, guests, leads and payouts, and gives the README
 * accounts a past. The operator's seed first removes what an earlier run left, then adds guests,
 * sellers and desk work in that order, because ids follow from the number of guests and the payout
 * needs a seller's account. Each seller and guest has a separate store, reached by id beside the
 * operator's, while accounts, leads and audit entries are common records. Times come from the
 * call's ago, which takes days and fractions of days, and variety comes from its random.
 */
import { newAssisted } from '../assistant/assistantFacts'
import { addSupportMessage } from '../assistant/supportFacts'
import { gatewayId } from '../conversations/messengerFacts'
import { accountByEmail, addAccount, DEMO_ACCOUNTS, type DemoAccount } from '../core/accounts'
import { askAi } from '../core/ai'
import { type Common, emptyStore, type Store, storeBeside } from '../core/facts'
import { randomCode, seal } from '../core/secrets'
import { SAMPLE_IDS, type Seed } from '../core/seed'
import { usualFate } from '../demo/fates'
import { OrderReplay } from '../demo/orders'
import { seedGoods } from '../orders/seed'
import { newShop, withSecrets } from '../shops/shopFacts'
import { changeDesk } from './inboxFacts'
import { type Account, removeAccount } from './operatorFacts'
import { README_PASTS, SAMPLE_GUESTS, SAMPLE_SELLERS, SAMPLE_TEMPLATES, type SampleSeller } from './samplePeople'

/**
 * Taken from the seed's own signature, so the helpers below follow any change to what a run
 * receives.
 */
type SeedCall = Parameters<Seed['run']>[0]

/** The mark keeps a common record as young as it was made. */
const sample = <T extends object>(record: T) => ({ ...record, is_sample: true })

const AGENTS = {
  phone:
    'Mozilla/5.0 (iPhone; CPU iPhone OS 18_1 like Mac OS X) AppleWebKit/605.1.15 Version/18.1 Mobile/15E148 Safari/604.1',
  desktop:
    'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/131.0.0.0 Safari/537.36',
}

/**
 * Gives the seller one shop with id 1, then its gateway, goods and orders. It stops early for a
 * seller without a shop, and after the gateway for one without orders.
 */
function addTrade({ now, ago, random }: SeedCall, store: Store, seller: SampleSeller) {
  const { shop, orders = 0, age, away, viber } = seller
  if (!shop) return
  store.shop.put(
    withSecrets(newShop(1, shop), {
      prom_api_token: seller.hasDeadKey ? 'refused-0123456789abcdef' : 'demo-prom-0123456789abcdef',
      np_api_key: orders ? 'demo-np-0123456789abcdef' : null,
      viber_number_key: viber === 'pending' ? 'demo-viber-0123456789abcdef' : null,
    }),
  )
  // The address is the phone without its plus: +380… becomes 380…. Only a pending number has a
  // state and, in the shop above, a key.
  if (viber)
    store.gateway.put({
      id: gatewayId('viber_number', 1),
      shop_id: 1,
      address: seller.phone.slice(1),
      hook: randomCode(),
      last_event_at: null,
      state: viber === 'pending' ? 'pending_activation' : undefined,
    })
  if (!orders) return
  seedGoods(store, ago(age))
  const replay = new OrderReplay(random, now, { marketplace: 'prom', shop_id: 1 })
  // Orders fall between this many days ago and the seller's age, capped at 55. A seller of age 140
  // and away 0.1 gets them from 3.1 to 55 days back; one of age 12 and away 0.2, from 3.2 to 12.
  const newest = away + 3
  for (let count = 0; count < orders; count++)
    replay.add(newest + random() * (Math.min(age, 55) - newest), usualFate(random))
  // Runs once, after all orders have been added to the replay.
  replay.run(store)
}

type Past = Pick<SampleSeller, 'age' | 'away' | 'isOnPhone'>

/**
 * Walks back from the last visit to the sign-up in steps of one to three days and records one
 * visit per step. The user may be a member, so the store is passed separately from the user's id.
 */
function addVisits({ ago, random }: SeedCall, store: Store, user: number, { age, away, isOnPhone }: Past) {
  // A newcomer still gets one visit: with away 0.05 and age 0.08, day 0 passes and day 1 gives
  // 1.05, which ends the loop.
  for (let day = 0; away + day <= age; day += 1 + Math.floor(random() * 3)) {
    // Nobody leaves at the same minute every day, and a phone's owner sometimes sits at a computer.
    const last = away + day - (day && random() / 3)
    // From 4 to 53 minutes; at seven requests a minute that makes 28 to 371 requests.
    const minutes = 4 + Math.floor(random() * 50)
    // For a phone's owner, the visits at offsets 3, 7, 11 and so on come from the desktop.
    const isMobile = isOnPhone && day % 4 !== 3
    // There are 1,440 minutes in a day, so this turns the length into days. Adding it goes further
    // back, which puts the start before the end.
    const started_at = ago(last + minutes / 1_440)
    store.visit.put({
      id: store.visit.nextId(),
      user,
      session: '',
      signed_in_at: started_at,
      started_at,
      last_seen_at: ago(last),
      requests_count: minutes * 7,
      ip: `${isMobile ? '203.0.113' : '198.51.100'}.${user % 200}`,
      user_agent: isMobile ? AGENTS.phone : AGENTS.desktop,
    })
  }
}

/**
 * Adds the assistant's state, its events, the AI pictures, a booked call and one talk. The account
 * must exist already, as its id goes into these records.
 */
function addAssistant({ ago, random }: SeedCall, store: Store, user: Account, seller: SampleSeller) {
  const { age, away, talk, pictures = 0, isOnPhone = false } = seller
  store.assisted.put({
    ...newAssisted({ store, user, at: ago(age) }),
    answers: age > 1 ? { has_shop: 'prom', mode: 'setup' } : {},
    seen: seller.orders ? ['wow'] : [],
    skipped: seller.orders ? ['rozetka'] : [],
    has_app_ios: isOnPhone && Boolean(seller.shop),
  })
  // Shared by the events, the callback and the talk: all are dated to the seller's last visit.
  const mine = { user_id: user.id, created_at: ago(away) }
  for (const action of ['shown', 'mode:setup'])
    store.assistantEvent.put({
      ...mine,
      id: store.assistantEvent.nextId(),
      step: 'intro',
      action,
      device: isOnPhone ? 'mobile' : 'desktop',
    })
  // Spread over the 20 days before the last visit. Going through askAi rather than writing a
  // record directly leaves the accounting of the use to the same function that the talk below goes
  // through.
  for (let count = 0; count < pictures; count++)
    askAi(store, { feature: 'card_image', prompt: 'Фото товару', images: 1 }, ago(away + random() * 20), () => null)
  // Only for those who signed up one to six days ago and have no shop yet. The call is set four
  // days after the sign-up: at age 5 it was due a day ago, at age 3 it is due tomorrow.
  if (!seller.shop && age > 1 && age < 6)
    store.assistantCallback.put({
      ...mine,
      id: store.assistantCallback.nextId(),
      phone: seller.phone,
      topic: 'connect',
      call_at: ago(age - 4),
    })
  if (!talk) return
  const [question, answer, status, tools = ''] = talk
  // The last argument supplies the sample's own answer, and the same text is kept in the talk
  // below.
  askAi(store, { feature: 'data_chat', prompt: question, isQuestion: true }, mine.created_at, () => answer)
  store.assistantTalk.put({
    ...mine,
    id: store.assistantTalk.nextId(),
    question,
    answer,
    status,
    tools,
    page: 'overview',
  })
}

/**
 * Writes the texts as a conversation that the client opens: even positions come in, odd ones go
 * out. An empty list adds no messages.
 */
function addThread({ ago }: SeedCall, store: Store, texts: string[], daysAgo: number) {
  for (const [position, text] of texts.entries()) {
    const direction = position % 2 ? 'out' : 'in'
    // Messages stand 0.01 day, or 14.4 minutes, apart in the order of the list. Three texts at 0.1
    // days ago get 0.13, 0.12 and 0.11.
    const message = addSupportMessage(store, { direction, text }, ago(daysAgo + (texts.length - position) / 100))
    // A reply marks the thread as read up to itself, so a client's message after the last reply
    // stays beyond the read mark.
    if (direction === 'out') changeDesk(store, { read_id: message.id })
  }
  // Comes after the last message, so that the finished sample thread is left without a next turn.
  store.supportTurn.remove('next')
}

/**
 * Adds the account first and then its records, in the store that bears the same id. If the e-mail
 * is already taken, nothing is added and the id stays unused.
 */
function addSeller(call: SeedCall, id: number, seller: SampleSeller) {
  const { common, now, ago } = call
  const email = `${seller.login}@demo.test`
  if (accountByEmail(common, email)) return
  const [utm_source, utm_campaign] = seller.source ?? []
  const account = addAccount(
    common,
    sample({
      id,
      email,
      full_name: seller.name,
      phone: seller.phone,
      created_at: ago(seller.age),
      is_email_confirmed: true,
      is_internal: !seller.phone,
      admin_note: seller.note,
      utm_source,
      utm_campaign,
    }),
    now,
  )
  // The call's own store is the operator's; the helpers below must get this one instead, or the
  // seller's records would land at the operator's.
  const store = storeBeside(call.store, id)
  addAssistant(call, store, account, seller)
  addTrade(call, store, seller)
  addVisits(call, store, id, seller)
  addThread(call, store, seller.support ?? [], seller.away)
  changeDesk(store, { tags: seller.tags ?? [] })
}

/** The accounts of the README have worked here for long, but for the two newcomers. */
export const pastSeed: Seed = {
  name: 'past',
  version: 1,
  accounts: ['owner', 'operator', 'demo', 'twofactor', 'blocked', 'mode'],
  // Goes through all of README_PASTS on each run but handles only the accounts that belong to
  // call.account. That is how members get a past without being listed in accounts above.
  run(call) {
    for (const [name, past] of Object.entries(README_PASTS)) {
      const account = call.common.account.get(DEMO_ACCOUNTS[name as DemoAccount])
      // A member's visits lie in the owner's store.
      if (account?.owner !== call.account) continue
      // Moves the sign-up back to match the visits added next, which reach as far as the same age.
      call.common.account.put({ ...account, created_at: call.ago(past.age) })
      addVisits(call, call.store, account.id, past)
    }
  },
}

/**
 * Adds leads, an audit entry, balances, templates and a payout. Must run after the sellers, since
 * the payout is made out to one of them.
 */
function addDeskWork({ common, ago }: SeedCall) {
  const { contactLead, signupLead, auditEntry, referralPayout, serviceBalance, supportTemplate } = common
  const unworked = { called_at: null, admin_note: null }
  for (const [name, phone, message, source, days] of [
    [
      'Ігор Левченко',
      '067 410 22 87',
      'Маємо три магазини на Prom і Розетці. Чи можна вести один склад?',
      'джерело: google',
      0.1,
    ],
    ['Світлана', '+380 50 772 19 34', 'Передзвоніть після 15:00, будь ласка', 'джерело: ig · ролик: 12_autumn', 1.1],
    ['Роман Кравець', '068 224 90 51', 'Хочу подивитись, як це працює', '', 13],
  ] as const)
    contactLead.put(
      sample({ id: contactLead.nextId(), name, phone, email: '', message, source, created_at: ago(days), ...unworked }),
    )
  for (const [name, phone, utm_source, days] of [
    ['Галина', '+380977310562', 'meta', 0.9],
    ['Остап', '+380632284190', undefined, 2],
  ] as const)
    signupLead.put(
      sample({
        id: signupLead.nextId(),
        name,
        phone,
        utm_source,
        seller: null,
        referrer: null,
        user_id: null,
        created_at: ago(days),
        ...unworked,
      }),
    )
  // Written directly and not through audit(), which would date it to the present call and leave
  // out the sample mark.
  auditEntry.put(
    sample({
      id: auditEntry.nextId(),
      created_at: ago(2),
      admin_email: 'operator@demo.test',
      action: 'позначив внутрішнім',
      target_email: 'qa.team@demo.test',
    }),
  )
  // Balances have fixed ids, so a later run replaces them and they need no removal beforehand.
  serviceBalance.put(sample({ id: 'text', topup_usd: 50, topup_at: ago(20), threshold_usd: 10 }))
  serviceBalance.put(sample({ id: 'image', topup_usd: 10, topup_at: ago(12), threshold_usd: 10 }))
  // Templates carry no sample mark. The check for an empty list keeps later runs from doubling
  // them or adding to the operator's own.
  if (supportTemplate.all().length === 0)
    for (const template of SAMPLE_TEMPLATES) supportTemplate.put({ id: supportTemplate.nextId(), ...template })
  const referrer = accountByEmail(common, 'marta.koval@demo.test')
  if (!referrer) return
  // Not among the records that removeSamples goes through: it disappears with its user's account,
  // in removeAccount.
  referralPayout.put(
    sample({
      id: referralPayout.nextId(),
      user: referrer.id,
      email: referrer.email,
      amount_uah: 1_200,
      method: 'cash',
      card: seal('4111111111111111'),
      status: 'pending' as const,
      created_at: ago(1),
    }),
  )
}

/**
 * Clears the whole range of sample ids, whether or not the present lists still use them. Common
 * records outside that range go only if they bear the sample mark, so real leads and audit entries
 * stay.
 */
function removeSamples(common: Common, store: Store) {
  for (let id = SAMPLE_IDS.first; id <= SAMPLE_IDS.last; id++) {
    const account = common.account.get(id)
    // Guests have a store but no account, so theirs is emptied directly.
    if (account) removeAccount(common, storeBeside(store, id), account)
    else emptyStore(storeBeside(store, id))
  }
  for (const records of [common.contactLead, common.signupLead, common.auditEntry])
    for (const record of records.all()) if ('is_sample' in record) records.remove(record.id)
}

export const operatorSeed: Seed = {
  name: 'operator',
  version: 4,
  accounts: ['operator'],
  run: (call) => {
    const { common, store, ago } = call
    removeSamples(common, store)
    // The text is split off, because it belongs to the guest's thread and not to the guest's
    // record. The threads are dated one and two days back.
    for (const [position, { text, ...guest }] of SAMPLE_GUESTS.entries()) {
      const { id } = common.supportGuest.put({ id: SAMPLE_IDS.first + position, ...guest, owner_user_id: 0 })
      addThread(call, storeBeside(store, id), [text], 1 + position)
    }
    const firstSeller = SAMPLE_IDS.first + SAMPLE_GUESTS.length
    for (const [position, seller] of SAMPLE_SELLERS.entries()) addSeller(call, firstSeller + position, seller)
    // Takes a number, so that no sign-up ever gets that of a deleted sample.
    common.account.nextId()
    addDeskWork(call)
    const payments = [{ amount: 7_500, at: ago(20) }]
    storeBeside(store, firstSeller).referredSeller.put({ id: 1, user: firstSeller, signed_up_at: ago(50), payments })
  },
}
