/*
 * Words the outcome of a publishing request for the seller. Each text ends with the same note on
 * skipped offers, which is empty if none were skipped.
 */
import type { PublishResultRecord } from '../supplierFeed'

function skippedNote({ skipped }: PublishResultRecord): string {
  if (skipped.length === 0) return ''
  // Reasons are named once each: three skipped offers with reasons a, a and b read as 3 and "a,
  // b". The note starts with a space because it follows a finished sentence.
  const reasons = new Set(skipped.map(({ reason }) => reason))
  return ` Пропущено ${skipped.length}: ${[...reasons].join(', ')}.`
}

export function promResultText(result: PublishResultRecord): string {
  if (result.count === 0) return `Нічого не відправлено.${skippedNote(result)}`
  // A queued import is still a success, and its count is told in the same way.
  const start = result.queued ? 'Prom зараз зайнятий іншим імпортом — поставили в чергу.' : 'Відправлено на Prom.'
  return `${start} ${result.count} товарів зʼявляться в магазині протягом ~години.${skippedNote(result)}`
}

export function rozetkaResultText(result: PublishResultRecord): string {
  if (result.count === 0) return `Нічого не створено.${skippedNote(result)}`
  return `Створюємо ${result.count} товарів на Rozetka (кілька хвилин), далі — модерація Rozetka.${skippedNote(result)}`
}

export const epicentrResultText = (result: PublishResultRecord) =>
  `Додано ${result.count} товарів у прайс для Епіцентр.${skippedNote(result)}`
