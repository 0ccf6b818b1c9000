import { normKey } from '@/core/format'
import { fitsBarcode } from '@/ui_kit/barcodeLabels'
import { linkCode, resolveCode } from './scanData'

const MOST_TRIES = 20

/** Always the same for one article, so that all its labels agree; `tried` numbers were found to mean other goods. */
export function labelNumber(sku: string, tried: number): string {
  const sum = [...normKey(sku)].reduce((known, sign) => (known * 1_117 + (sign.codePointAt(0) ?? 0)) % 9_999_999_967, 7)
  return `29${String((sum + tried) % 1e10).padStart(10, '0')}`
}

/** What the barcode on a label holds: the article or, where its letters fit into none, a number that stands for it. */
export async function labelCode(sku: string): Promise<string> {
  if (fitsBarcode(sku)) return sku
  for (let tried = 0; tried < MOST_TRIES; tried++) {
    const code = labelNumber(sku, tried)
    const known = await resolveCode(code)
    if (!known.found) await linkCode(code, sku)
    if (!known.found || normKey(known.sku) === normKey(sku)) return code
  }
  throw new Error(`для артикулу «${sku}» не знайшлося вільного коду`)
}
