import type { Module } from '../core/module'
import acquirerRoutes from './acquirerRoutes'
import b2bRoutes from './b2bRoutes'
import { noteIssuers } from './earlierPapers'
import { invoiceFollowsOrder } from './incomingMoney'
import { invoicesGoWithShop } from './invoiceFacts'
import invoiceRoutes from './invoiceRoutes'
import linkRoutes from './linkRoutes'
import orderMoneyRoutes from './orderMoneyRoutes'
import { linksGoWithShop } from './payLinkFacts'
import receiptRoutes from './receiptRoutes'
import { invoiceSeed, unpaidOrderSeed } from './seed'
import transferForms, { readMissedTransfers } from './transferForms'

export default {
  routes: [...linkRoutes, ...orderMoneyRoutes, ...invoiceRoutes, ...b2bRoutes, ...acquirerRoutes, ...receiptRoutes],
  seeds: [invoiceSeed, unpaidOrderSeed],
  listeners: [invoiceFollowsOrder, invoicesGoWithShop, linksGoWithShop],
  due: [noteIssuers, readMissedTransfers],
  outside: transferForms,
} satisfies Module
