import type { FeatureEntry } from '@/core/shell'
import aiCards from './features/aiCards'
import analytics from './features/analytics'
import assistant from './features/assistant'
import automation from './features/automation'
import calls from './features/calls'
import catalogue from './features/catalogue'
import chats from './features/chats'
import customers from './features/customers'
import dropship from './features/dropship'
import finance from './features/finance'
import fiscal from './features/fiscal'
import integrations from './features/integrations'
import invoices from './features/invoices'
import market from './features/market'
import novaPoshta from './features/novaPoshta'
import orders from './features/orders'
import overview from './features/overview'
import phone from './features/phone'
import pipelines from './features/pipelines'
import productAnalytics from './features/productAnalytics'
import production from './features/production'
import register from './features/register'
import scenarios from './features/scenarios'
import settings from './features/settings'
import stock from './features/stock'
import support from './features/support'
import tasks from './features/tasks'

export { guideSectionOf } from './guide/guideSections'

/** What Kordyx can do. Among entries of one date, and within a section of the guide, this order holds. */
export const FEATURE_ENTRIES: readonly FeatureEntry[] = [
  scenarios,
  settings,
  finance,
  overview,
  stock,
  calls,
  automation,
  orders,
  aiCards,
  dropship,
  chats,
  customers,
  analytics,
  productAnalytics,
  support,
  invoices,
  fiscal,
  production,
  register,
  phone,
  catalogue,
  assistant,
  integrations,
  market,
  novaPoshta,
  tasks,
  pipelines,
].flat()
