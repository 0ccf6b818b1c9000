/*
 * Gathers everything the conversations part offers into one object that is checked against Module.
 * The only behaviour written here is the listener for a removed shop, which clears its threads and
 * the other records that carry its id.
 */
import { on } from '../core/events'
import type { Module } from '../core/module'
import { playCalls } from './callFacts'
import callRoutes from './callRoutes'
import { callSeed } from './callSeed'
import { forgetThreads } from './chatFacts'
import chatRoutes from './chatRoutes'
import { chatSeed } from './chatSeed'
import commentRoutes from './commentRoutes'
import consentRoutes from './consentRoutes'
import messengerRoutes from './messengerRoutes'
import outside from './outside'
import { serveSip } from './sipPeer'
import telephonyRoutes from './telephonyRoutes'

const forgetShop = on('shop.removed', ({ store, shop }) => {
  forgetThreads(store, store.chatThread.where('shop_id', shop.id))
  // filter builds an array of its own before the first removal, so the loop never walks a list
  // that it is shrinking.
  for (const records of [store.igComment, store.call, store.sms, store.softphone])
    for (const { id } of records.all().filter(({ shop_id }) => shop_id === shop.id)) records.remove(id)
  for (const records of [store.gateway, store.pbx])
    for (const { id } of records.all().filter(({ shop_id }) => shop_id === shop.id)) records.remove(id)
  // Telegram logins are keyed by the shop's id, so no search is needed.
  store.telegramLogin.remove(shop.id)
})

export default {
  routes: [...chatRoutes, ...commentRoutes, ...callRoutes, ...consentRoutes, ...messengerRoutes, ...telephonyRoutes],
  seeds: [chatSeed, callSeed],
  listeners: [forgetShop],
  due: [playCalls],
  outside,
  attach: serveSip,
} satisfies Module
