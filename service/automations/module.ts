import type { Module } from '../core/module'
import { alertListeners, askWhoseChats, sendDailyAlerts } from './alertNews'
import alertRoutes from './alertRoutes'
import { blackBoxRoutes, checkInBlackBox } from './blackBox'
import { creditPrepayment } from './buyerActions'
import { sendDayNews } from './dayNews'
import { moneyListeners } from './moneyNews'
import { tellFailures } from './outages'
import { tripListeners } from './parcelTrips'
import routineRoutes from './routineRoutes'
import ruleRoutes from './ruleRoutes'
import { runAutomations } from './runner'
import { pastRunsSeed } from './seed'
import { tellPaid } from './sellerActions'
import standardRoutes from './standardRoutes'
import { taskEnds } from './taskEnds'
import { runListeners } from './triggers'

export default {
  routes: [...routineRoutes, ...ruleRoutes, ...standardRoutes, ...alertRoutes, ...blackBoxRoutes],
  listeners: [
    ...runListeners,
    ...tripListeners,
    ...alertListeners,
    checkInBlackBox,
    creditPrepayment,
    ...moneyListeners,
    tellPaid,
    ...taskEnds,
  ],
  due: [runAutomations, sendDayNews, tellFailures, sendDailyAlerts, askWhoseChats],
  seeds: [pastRunsSeed],
} satisfies Module
