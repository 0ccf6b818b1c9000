import type { MemberPermissions, SellerKind, SessionUser, UiPrefs } from '@/core/session'
import type { Common } from './facts'
import { hashPassword, isPassword } from './password'
import { type Sealed, seal } from './secrets'
import type { Session } from './sessions'
import { newTotpSecret } from './totp'

/** A person who can sign in: an owner, or a member of an owner's team. */
export interface AccountFacts {
  id: number
  /** Whose records this person works with: their own, or their owner's. */
  owner: number
  email: string
  /** None for those who only sign in with Google. */
  password: string | null
  is_email_confirmed: boolean
  created_at: string
  full_name: string | null
  phone: string | null
  avatar_url: string | null
  signup_seller: SellerKind | null
  totp_secret?: Sealed | null
  /** The last used step of the code's clock: a code that somebody has seen is of no use to them. */
  totp_last_step?: number
  /** Which of the spare codes are gone. */
  used_spare_codes?: number[]
  /** A secret that was shown, but not yet confirmed by a code. */
  totp_pending?: Sealed | null
  is_sub: boolean
  permissions?: MemberPermissions | null
  is_superadmin: boolean
  is_demo: boolean
  adshub_beta: boolean
  stock_sync_enabled: boolean
  stock_mode_chosen: boolean
  /** The owner has said so in the dialog; a new account keeps its quantities at the marketplaces without having been asked. */
  has_picked_stock_mode?: boolean
  /** Missing until the stock of an earlier version is counted in places. */
  has_places?: true
  /** Missing until the seller's pieces are parted from those that price lists have counted. */
  has_own_counts?: true
  /** Missing until the papers of an earlier version name their ФОП. */
  has_issuers?: true
  access_blocked?: 'admin_blocked' | null
  admin_block_note?: string | null
  admin_blocked_at?: string | null
  /** The operator's own marks: no seller's answer has them. */
  admin_note?: string
  is_internal?: boolean
  ui_prefs?: UiPrefs
  ref_code?: string | null
  utm_source?: string
  utm_campaign?: string
  utm_content?: string
}

declare module './facts' {
  interface CommonFacts {
    account: AccountFacts
    /** The hash that the demo accounts share until somebody changes theirs. */
    demoPassword: { id: 'current'; hash: string }
  }
}

/** What the person and the client may know of the account; a member's shop settings are the owner's. */
export function sessionUser(common: Common, user: Readonly<AccountFacts>, session?: Session | null): SessionUser {
  const owner = common.account.get(user.owner) ?? user
  const blocked = owner.access_blocked ? owner : user
  return {
    id: user.id,
    email: user.email,
    full_name: user.full_name,
    phone: user.phone,
    avatar_url: user.avatar_url,
    has_password: user.password !== null,
    totp_enabled: Boolean(user.totp_secret),
    is_superadmin: user.is_superadmin,
    is_sub: user.is_sub,
    ...(user.is_sub && user.permissions ? { permissions: user.permissions } : {}),
    signup_seller: user.signup_seller,
    adshub_beta: owner.adshub_beta,
    stock_sync_enabled: owner.stock_sync_enabled,
    stock_mode_chosen: owner.stock_mode_chosen,
    is_demo: owner.is_demo,
    impersonated: Boolean(session?.acting_operator),
    access_blocked: blocked.access_blocked ?? null,
    admin_block_note: blocked.admin_block_note ?? null,
  }
}

/** An address as it is kept and compared. */
export const plainEmail = (typed: string) => typed.trim().toLowerCase()
export const LONGEST_EMAIL = 254
/** The length comes first: over a long text the pattern would take seconds. */
export const isEmail = (text: string) =>
  text.length <= LONGEST_EMAIL && /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(text) && !text.includes('..')
export const accountByEmail = (common: Common, email: string) => common.account.find('email', plainEmail(email))
export const isBlocked = (common: Common, account: number) => Boolean(common.account.get(account)?.access_blocked)

type NewAccount = Partial<AccountFacts> & Pick<AccountFacts, 'email'>

export function addAccount(common: Common, known: NewAccount, now: Date): AccountFacts {
  const id = known.id ?? common.account.nextId()
  const account: AccountFacts = {
    owner: id,
    password: null,
    is_email_confirmed: false,
    created_at: now.toISOString(),
    full_name: null,
    phone: null,
    avatar_url: null,
    signup_seller: null,
    is_sub: false,
    is_superadmin: false,
    is_demo: false,
    adshub_beta: false,
    stock_sync_enabled: false,
    // The marketplaces keep the quantities until the owner decides otherwise.
    stock_mode_chosen: true,
    has_places: true,
    has_own_counts: true,
    has_issuers: true,
    ...known,
    id,
    email: plainEmail(known.email),
  }
  return common.account.put(account)
}

/** The accounts that come with the service. Their numbers never change: records are bound to them. */
export const DEMO_ACCOUNTS = {
  owner: 1,
  new: 2,
  later: 3,
  manager: 4,
  packer: 5,
  operator: 6,
  demo: 7,
  twofactor: 8,
  blocked: 9,
  mode: 10,
} as const
export type DemoAccount = keyof typeof DEMO_ACCOUNTS

const MORE_ABOUT: Record<DemoAccount, Partial<AccountFacts>> = {
  owner: { full_name: 'Олена Ковальчук', phone: '+380671234567', adshub_beta: true, stock_sync_enabled: true },
  new: { full_name: 'Ірина Бондар', phone: '+380931112233', signup_seller: 'mp' },
  later: { full_name: 'Максим Ткач', phone: '+380501112244', signup_seller: 'no' },
  manager: {
    full_name: 'Дмитро Савченко',
    owner: DEMO_ACCOUNTS.owner,
    is_sub: true,
    // From before actions were kept: there is no list of them.
    permissions: { sections: ['overview', 'orders', 'chats', 'customers', 'tasks', 'stock', 'products'] },
  },
  packer: {
    full_name: 'Назар Гнатюк',
    owner: DEMO_ACCOUNTS.owner,
    is_sub: true,
    permissions: { sections: ['orders', 'stock'], actions: [], hidden_fields: ['profit'], bank: false, shops: [] },
  },
  operator: { full_name: 'Оператор Kordyx', is_superadmin: true },
  demo: { full_name: 'Демо-магазин', is_demo: true, signup_seller: 'mp' },
  twofactor: { full_name: 'Софія Мельник', signup_seller: 'own' },
  blocked: {
    full_name: 'Павло Шевчук',
    access_blocked: 'admin_blocked',
    admin_block_note: 'Рахунок за минулий місяць не оплачено.\nНапишіть нам — відкриємо доступ одразу після оплати.',
  },
  mode: { full_name: 'Катерина Лисенко', signup_seller: 'mp', stock_mode_chosen: false },
}

/** Makes those that are missing, and gives all who still have the demo password the current one. */
export function seedAccounts(common: Common, password: string, now: Date) {
  const passwords = common.demoPassword
  const known = passwords.get('current')
  const hash = known && isPassword(password, known.hash) ? known.hash : hashPassword(password)
  for (const [name, id] of Object.entries(DEMO_ACCOUNTS)) {
    const account = common.account.get(id)
    if (!account)
      addAccount(
        common,
        {
          ...MORE_ABOUT[name as DemoAccount],
          id,
          email: `${name}@demo.test`,
          password: hash,
          is_email_confirmed: true,
          ...(name === 'twofactor' ? { totp_secret: seal(newTotpSecret()) } : {}),
        },
        now,
      )
    else if (known && known.hash !== hash && account.password === known.hash)
      common.account.put({ ...account, password: hash })
  }
  passwords.put({ id: 'current', hash })
}
