import { accountOf, type Common, commonBeside, type Store } from './facts'
import { hashOf, randomCode } from './secrets'

/**
 * The codes that open something of an account without a sign-in, each with what it leads to there:
 *
 *     declare module '../core/publicCodes' {
 *       interface PublicCodes { pick: number }
 *     }
 *
 * A public route opens one by `call.openCode(kind, code)`.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules
export interface PublicCodes {}
export type CodeKind = keyof PublicCodes

interface FoundCode<Kind extends CodeKind> {
  account: number
  target: PublicCodes[Kind]
}
export interface OpenedCode<Kind extends CodeKind> extends FoundCode<Kind> {
  store: Store
}

declare module './facts' {
  interface CommonFacts {
    publicCode: { id: string; account: number; target: unknown }
  }
}

/** Hashed, since some codes are keys that nothing else keeps. */
const idOf = (kind: CodeKind, code: string) => `${kind} ${hashOf(code)}`

/** A code that the seller chooses may be somebody else's: ask `findCode` first. */
export function publishCode<Kind extends CodeKind>(
  store: Store,
  kind: Kind,
  target: PublicCodes[Kind],
  code = randomCode(),
): string {
  const common = commonBeside(store)
  const account = accountOf(store)
  const holder = findCode(common, kind, code)?.account ?? account
  if (holder !== account) throw new Error(`This ${kind} code belongs to another account`)
  common.publicCode.put({ id: idOf(kind, code), account, target })
  return code
}

export function withdrawCode(store: Store, kind: CodeKind, code: string) {
  const common = commonBeside(store)
  if (findCode(common, kind, code)?.account === accountOf(store)) common.publicCode.remove(idOf(kind, code))
}

/** For codes that are not kept: withdraws all of this kind that lead to the target. */
export function withdrawCodesTo<Kind extends CodeKind>(store: Store, kind: Kind, target: PublicCodes[Kind]) {
  const { publicCode } = commonBeside(store)
  for (const one of publicCode.where('account', accountOf(store)))
    if (one.id.startsWith(`${kind} `) && JSON.stringify(one.target) === JSON.stringify(target))
      publicCode.remove(one.id)
}

export function findCode<Kind extends CodeKind>(common: Common, kind: Kind, code: string | undefined) {
  const found = code ? common.publicCode.get(idOf(kind, code)) : undefined
  return found && ({ account: found.account, target: found.target } as FoundCode<Kind>)
}
