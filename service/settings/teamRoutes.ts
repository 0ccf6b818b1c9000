/*
 * Lets the owner of an account list, add, change and delete the people who work in it. Members are
 * ordinary accounts marked is_sub that carry their owner's id, so they sit in the common facts,
 * while the log, phones and shops are in the owner's store. The routes with an id first go through
 * askedMember, which decides whose member it is. A new password and a deletion both end in
 * signOut, and each change is written to the action log.
 */
import { FINANCE_FIELDS, MEMBER_SECTIONS } from '@/core/access'
import { CUSTOM_ROLE, MEMBER_ACTIONS, ROLE_PRESETS } from '@/core/roles'
import type { FinanceField, MemberPermissions } from '@/core/session'
import type { TeamMemberRecord } from '@/settings/records'
import { removeMemberThread } from '../assistant/supportFacts'
import { type AccountFacts, accountByEmail, addAccount, isEmail, LONGEST_EMAIL } from '../core/accounts'
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import { field } from '../core/fields'
import { removeFile } from '../core/files'
import { hashPassword, PASSWORD } from '../core/password'
import { type RouteCall, refuse, route } from '../core/route'
import { endSessions } from '../core/sessions'

/**
 * A list of rights from a known set, no longer than the set itself.
 */
const setOf = <T extends string>(known: readonly T[]) => field.list(field.oneOf(known, 'Невідоме право'), known.length)

/**
 * Whatever has a default may be left out: no hidden fields, no bank, all shops (the empty list)
 * and the custom role. Sections and actions have none.
 */
const PERMISSIONS = field.object({
  sections: setOf(MEMBER_SECTIONS),
  actions: setOf(Object.keys(MEMBER_ACTIONS)),
  hidden_fields: setOf(Object.keys(FINANCE_FIELDS) as FinanceField[]).default([]),
  bank: field.flag().default(false),
  shops: field.list(field.id(), 200).default([]),
  role: field.oneOf(ROLE_PRESETS.map(({ key }) => key)).default(CUSTOM_ROLE),
})

/**
 * Picks the fields that may leave the server, so the password hash stays behind. Rights saved
 * without an actions list are marked legacy_actions on a copy, and the stored record keeps its
 * form.
 */
function memberRecord({ id, email, full_name, permissions }: AccountFacts): TeamMemberRecord {
  const marked = permissions && !permissions.actions ? { ...permissions, legacy_actions: true } : permissions
  return { id, email, full_name: full_name ?? '', permissions: marked ?? undefined }
}

/**
 * An unknown id, another owner's member and an account that is no member all get the same 404, so
 * the answer does not tell which ids exist.
 */
function askedMember({ common, user, params }: RouteCall): AccountFacts {
  const member = common.account.get(Number(params.id))
  return member?.is_sub && member.owner === user.id ? member : refuse(404, 'Адміністратора не знайдено')
}

/** A deleted ФОП stays in the list of a member who had it: without it the list might be empty, and that means all. */
function checkShops(store: Store, { shops = [] }: MemberPermissions, before?: MemberPermissions | null) {
  // With [2] saved before and shop 2 deleted since, [2] passes, but [2, 99] is refused for the 99.
  if (shops.some((id) => !store.shop.get(id) && !before?.shops?.includes(id))) refuse(422, 'Такого ФОПа немає')
}

/** Their phones too: these would go on getting the buyers' names and messages. */
function signOut({ store, common }: RouteCall, member: AccountFacts) {
  endSessions(common, member.id)
  for (const { id } of store.pushDevice.where('user', member.id)) store.pushDevice.remove(id)
}

/**
 * Five characters are refused, six are hashed. A refusal ends the request, so callers get a hash
 * or nothing.
 */
const hashed = (password: string) => (password.length < 6 ? refuse(400, 'Пароль ≥6 символів') : hashPassword(password))
const nameOf = ({ full_name, email }: AccountFacts) => full_name || email

export default [
  route('GET /api/team', { right: 'owner' }, ({ common, user }) => {
    const members = common.account.where('owner', user.id).filter(({ is_sub }) => is_sub)
    return { items: members.toSorted((one, other) => one.id - other.id).map(memberRecord) }
  }),

  route(
    'POST /api/team',
    {
      right: 'owner',
      body: {
        email: field.text(LONGEST_EMAIL),
        password: PASSWORD,
        full_name: field.cut(120),
        permissions: PERMISSIONS,
      },
    },
    ({ store, common, user, now, at, body: { email, password, full_name, permissions } }) => {
      if (!isEmail(email)) refuse(400, 'Некоректний email')
      const known = accountByEmail(common, email)
      // One's own member is told apart from a stranger's account, because the second message asks
      // for a different address.
      if (known?.owner === user.id) refuse(409, 'Користувач з таким email уже є')
      if (known) refuse(409, 'У цієї людини вже є власний акаунт Kordyx. Впишіть іншу її адресу — вона буде логіном')
      // There are no earlier rights to compare with, so every shop named must exist now.
      checkShops(store, permissions)
      // Confirmed from the start: sign-in refuses an unconfirmed address, and no confirmation
      // letter is sent from here.
      const login = { email, password: hashed(password), is_email_confirmed: true, full_name: full_name || null }
      const member = addAccount(common, { ...login, owner: user.id, is_sub: true, permissions }, now)
      logAction(store, 'team', `Додано адміністратора: ${nameOf(member)}`, at)
      return memberRecord(member)
    },
  ),

  route(
    'PATCH /api/team/:id',
    { right: 'owner', body: { permissions: PERMISSIONS.optional(), password: PASSWORD } },
    (call) => {
      const { store, common, body, at } = call
      // Works on a copy, so a refusal further down leaves the stored member as it was; only the
      // put at the end saves the change.
      const member = { ...askedMember(call) }
      if (body.permissions) {
        // Must come before the assignment below: it needs the old rights to let a deleted shop
        // through.
        checkShops(store, body.permissions, member.permissions)
        member.permissions = body.permissions
      }
      if (body.password) {
        // Hashing goes first because it refuses a short password, and then nobody has been signed
        // out. An empty password never gets here and means no change.
        member.password = hashed(body.password)
        signOut(call, member)
      }
      logAction(store, 'team', `Змінено доступ адміністратора: ${nameOf(member)}`, at)
      return memberRecord(common.account.put(member))
    },
  ),

  route('DELETE /api/team/:id', { right: 'owner' }, (call) => {
    const { store, common, at } = call
    const member = askedMember(call)
    signOut(call, member)
    // Their handset in the browser, whose password would go on bringing them the buyers' calls.
    store.softphone.remove(member.id)
    if (member.avatar_url) removeFile(store, member.avatar_url)
    removeMemberThread(store, member.id)
    common.account.remove(member.id)
    // The record is already removed, but the member read at the start still gives the name.
    logAction(store, 'team', `Видалено адміністратора: ${nameOf(member)}`, at)
  }),
]
