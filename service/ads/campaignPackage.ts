import { AD_TEXT_KINDS, type AdCampaignRecord, filledTexts } from '@/ads/campaign'
import { file } from '../core/answers'
import type { Store } from '../core/facts'
import { creativeCode } from './creativeFacts'
import { creativeFile } from './creativeFiles'

const HEADINGS = { primary: 'ОСНОВНІ ТЕКСТИ', headlines: 'ЗАГОЛОВКИ', descriptions: 'ОПИСИ' }

const textsOf = ({ texts }: AdCampaignRecord) =>
  AD_TEXT_KINDS.flatMap((kind) => [HEADINGS[kind], ...filledTexts(texts[kind]), ''])

const instructionOf = ({ name, items, currency, pixel_id }: AdCampaignRecord) => [
  `1. Ads Manager → Створити → Продажі → Ручне налаштування. Назва кампанії: ${name}. Бюджет на рівні кампанії не вмикайте.`,
  '2. Для кожного креативу — окрема група оголошень. Назва групи — номер креативу.',
  `3. У кожній групі: Вебсайт, піксель ${pixel_id || 'з Events Manager'}, подія Покупка (Purchase), Україна, 22–55.`,
  '4. У кожній групі одне оголошення: файл з тим самим номером і його власне посилання.',
  ...items.map(
    ({ creative, daily_budget, url }) => `   №${creative?.code_str} · ${daily_budget} ${currency} на день · ${url}`,
  ),
  '5. Вставте тексти з файлу texts.txt.',
  '6. Натисніть «Опублікувати», а в Kordyx — «Я запустив». Раз на день вписуйте витрату кожної групи.',
]

/** The creatives by their numbers, the texts and the instruction, as one ZIP. */
export function campaignPackage(store: Store, campaign: AdCampaignRecord) {
  const creatives = campaign.items
    .flatMap(({ creative }) => store.creative.get(creative?.id ?? 0) ?? [])
    .map((creative) => ({ code: creativeCode(creative.id), ...creativeFile(store, creative) }))
  async function bytes() {
    const { strToU8, zipSync } = await import('fflate')
    const entries: Record<string, Uint8Array> = {
      'texts.txt': strToU8(textsOf(campaign).join('\r\n')),
      'instruction.txt': strToU8(instructionOf(campaign).join('\r\n')),
    }
    for (const { code, extension, read } of creatives) entries[`${code}.${extension}`] = await read()
    // Pictures and films are compressed already.
    return Buffer.from(zipSync(entries, { level: 0 }))
  }
  return file({ name: `${campaign.slug}-campaign.zip`, type: 'application/zip', bytes })
}
