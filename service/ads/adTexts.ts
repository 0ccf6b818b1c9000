import { AD_TEXT_KINDS, AD_TEXT_LIMITS, type AdTextKind, type AdTexts } from '@/ads/campaign'
import { shownSum } from '../core/money'
import { isLinking } from '../core/played'
import type { AdProduct } from './adProducts'
import { textIssues } from './moderation'

/** Whole words, as many as fit, without a preposition at the end. */
export function shortened(text: string, longest: number): string {
  if (text.length <= longest) return text
  const cut = text.slice(0, longest + 1)
  const words = cut.slice(0, Math.max(cut.lastIndexOf(' '), 0) || longest).split(' ')
  return words
    .slice(0, words.findLastIndex((word) => !isLinking(word)) + 1)
    .join(' ')
    .replace(/[\s,—-]+$/, '')
}

/** Tells what was left out by an ellipsis. */
export const excerpt = (words: string, most: number) =>
  words.length <= most ? words : `${shortened(words, most - 1)}…`

/** The name without the sizes and figures that follow it. */
export const shortName = ({ name }: Pick<AdProduct, 'name'>) => shortened(name.split(/,\s|\s\d/)[0] ?? name, 28)

export const adTextIssues = (texts: AdTexts) =>
  AD_TEXT_KINDS.flatMap((kind) => texts[kind].flatMap((text, place) => textIssues(text ?? '', `${kind}.${place}`)))

export function writeAdTexts(product: AdProduct): AdTexts {
  const [name, price] = [shortName(product), shownSum(product.price)]
  const fitting = (kind: AdTextKind, texts: string[]) => texts.map((text) => shortened(text, AD_TEXT_LIMITS[kind]))
  const offer = product.old_price ? `${price} замість ${shownSum(product.old_price)}` : price
  return {
    primary: fitting('primary', [
      `${name} — ${offer}. Оплата при отриманні, доставка Новою Поштою.`,
      `${shortened(product.name, 80)}. Замовлення за хвилину, без передоплати.`,
      `Спершу подивіться, потім платіть: ${name} за ${price} у вашому відділенні.`,
      `${name} для себе чи на подарунок. Залиште номер — решту зробимо ми.`,
      `Є в наявності: ${name}. Надішлемо Новою Поштою по всій Україні.`,
    ]),
    headlines: fitting('headlines', [
      name,
      `${name} — ${price}`,
      'Оплата при отриманні',
      `Ціна — ${offer}`,
      'Замовте за хвилину',
    ]),
    descriptions: fitting('descriptions', ['Без передоплати', 'Доставка Новою Поштою', `Лише ${price}`]),
  }
}
