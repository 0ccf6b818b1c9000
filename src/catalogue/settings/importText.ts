import type { FeedImportResult } from '../storefront'

const LISTED_DUPLICATES = 5

export function importText(result: FeedImportResult): string {
  const { imported, updated, total, on_marketplaces, duplicates_count, duplicates } = result
  const sentences = [`Готово: +${imported} нових, ${updated} оновлено (з ${total}).`]
  if (on_marketplaces > 0)
    sentences.push(`Для ${on_marketplaces} товарів, що вже є на маркетплейсах, кількість на Складі не змінено.`)
  if (duplicates_count > 0) {
    const list = duplicates.slice(0, LISTED_DUPLICATES).map(({ sku }) => sku)
    sentences.push(
      `Пропущено через однаковий артикул: ${duplicates_count} (${list.join(', ')}). Виправте артикули на сайті й повторіть імпорт.`,
    )
  }
  return sentences.join(' ')
}
