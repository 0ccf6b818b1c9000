import { uncheckedParts } from '../waybillData'
import type { NpParsedRecipient } from '../waybillsContract'
import type { NpForm } from './form'

/**
 * Fills in what was found in a pasted text. `asked` is the form as it was then: what somebody has changed meanwhile
 * stays theirs.
 */
export function withParsed(form: NpForm, found: NpParsedRecipient, asked: NpForm): NpForm {
  const next = { ...form }
  const put = <K extends keyof NpForm>(key: K, value: NpForm[K]) => {
    if (form[key] === asked[key]) next[key] = value
  }
  if (found.name) put('name', found.name)
  if (found.phone) put('phone', found.phone)
  if (found.city_ref) {
    put('city', { ref: found.city_ref, name: found.city_name || found.city_str || '' })
    // A branch of another town would take the parcel there.
    if (next.city?.ref !== form.city?.ref) put('branch', null)
  } else if (found.city_str) {
    put('city', null)
    put('branch', null)
    put('cityText', found.city_str)
  }
  // A town chosen meanwhile has branches of its own.
  if (found.city_ref && next.city?.ref !== found.city_ref) return next
  if (found.warehouse_ref)
    put('branch', { ref: found.warehouse_ref, name: found.warehouse_name || `Відділення №${found.warehouse_num}` })
  else if (found.warehouse_num) {
    put('branch', null)
    put('branchText', found.warehouse_num)
  }
  return next
}

export function parsedText(found: NpParsedRecipient): string {
  const unchecked = uncheckedParts(found)
  return unchecked
    ? `Підставив що зміг. Перевір вручну: ${unchecked}.`
    : 'Готово — перевір дані і тисни «Виписати ТТН».'
}
