// The words and ready roles of a team's rights. What each right allows is decided in access.ts.
import type { MemberAction, MemberSection } from './access'
import type { FinanceField } from './session'

/**
 * The Record type makes the compiler ask for a label as soon as MemberSection gains a section, so
 * none can go without words.
 */
export const SECTION_LABELS: Record<MemberSection, string> = {
  overview: 'Огляд',
  orders: 'Замовлення',
  pos: 'Каса',
  invoices: 'Рахунки',
  chats: 'Чати',
  customers: 'Покупці',
  calls: 'Дзвінки',
  tasks: 'Задачі',
  stock: 'Склад',
  suppliers: 'Постачальники',
  catalog: 'Каталог',
  products: 'Аналітика товарів',
  production: 'Виробництво',
  listing: 'AI-картки товарів',
  market: 'Аналіз ринку',
  ads: 'Реклама',
  automations: 'Автоматизації',
}

/**
 * Complete by its type, like the sections. Seeing the bank is not among these actions: a preset
 * carries it as a flag of its own.
 */
export const MEMBER_ACTIONS: Record<MemberAction, string> = {
  ttn: 'Накладні: створювати, змінювати, друкувати наклейки',
  receipts: 'Фіскальні чеки й чеки повернення',
  order_status: 'Змінювати статус замовлення',
  order_cancel: 'Скасовувати замовлення, повертати товар і кошти',
  prices: 'Змінювати ціни й знижки',
  stock_edit: 'Змінювати залишки, приходи, списання',
  chat_reply: 'Відповідати покупцям у чатах',
  bulk_export: 'Масові розсилки й вивантаження в Excel',
  settings: 'Налаштування: ФОПи, підключення, автоматизації, шаблони',
  finance: '«Фінанси»: витрати, оборот і прибуток по всіх ФОПах',
}

export interface RolePreset {
  key: string
  /**
   * Sections and actions name what is given, hidden_fields what is taken away, so an empty list
   * there shows every figure, as for the accountant.
   */
  label: string
  /** None for the role that is put together by hand. */
  rights?: { sections: MemberSection[]; actions: MemberAction[]; hidden_fields: FinanceField[]; bank: boolean }
}

/**
 * The preset with this key has no `rights`, so whoever applies a preset must expect undefined.
 */
export const CUSTOM_ROLE = 'custom'
/**
 * A plain array is not checked for completeness: a figure added to FinanceField stays visible to
 * the packer and content roles until it is listed here. Both share this one array, so changing it
 * in place for one role would change the other.
 */
const EVERY_FIGURE: FinanceField[] = ['revenue', 'profit', 'commission', 'cogs', 'ltv']

/**
 * What a role leaves unhidden counts too: the cashier still sees revenue, and the manager revenue
 * and ltv.
 */
export const ROLE_PRESETS: readonly RolePreset[] = [
  {
    key: 'manager',
    label: 'Менеджер замовлень',
    rights: {
      sections: ['orders', 'chats', 'customers', 'tasks'],
      actions: ['ttn', 'chat_reply', 'order_status'],
      hidden_fields: ['profit', 'commission', 'cogs'],
      bank: false,
    },
  },
  {
    key: 'packer',
    label: 'Склад / пакувальник',
    rights: { sections: ['orders', 'stock'], actions: ['ttn', 'stock_edit'], hidden_fields: EVERY_FIGURE, bank: false },
  },
  {
    key: 'cashier',
    label: 'Касир',
    rights: {
      sections: ['pos', 'orders'],
      actions: ['receipts'],
      hidden_fields: ['profit', 'commission', 'cogs', 'ltv'],
      bank: false,
    },
  },
  {
    key: 'content',
    label: 'Контент / маркетинг',
    rights: {
      sections: ['catalog', 'listing', 'market', 'ads'],
      actions: [],
      hidden_fields: EVERY_FIGURE,
      bank: false,
    },
  },
  {
    key: 'accountant',
    label: 'Бухгалтер',
    rights: { sections: ['overview', 'invoices', 'orders'], actions: ['finance'], hidden_fields: [], bank: true },
  },
  { key: CUSTOM_ROLE, label: 'Своя' },
]
