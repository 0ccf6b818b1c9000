import { Download } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import type { SkuUnifyList } from '../skuUnify'
import type { Unifying } from './useUnifying'

/** Files that write the new articles into the Prom cabinet. */
export function PromFiles({ shops, work }: { shops: SkuUnifyList['prom_shops']; work: Unifying }) {
  const unified = shops.filter(({ links }) => links > 0)
  if (unified.length === 0) return null
  const labelOf = (name: string) => (shops.length > 1 ? `Файл для Prom · ${name}` : 'Файл для Prom')
  return (
    <div className="lg-section unify-files">
      <p className="kx-hint">
        Склад уже списує зведені картки. Щоб артикул зʼявився і в кабінеті Prom: завантажте файл у Prom «Товари та
        послуги → Імпорт → Файл», увімкніть «Тільки оновлення» (нові товари не створюються). Спершу перевірте на 2–3
        картках: Prom зіставляє рядки за «Унікальним ідентифікатором» (номером картки).
      </p>
      {unified.map((shop) => (
        <Button key={shop.shop_id} icon={Download} disabled={work.isBusy} onClick={() => work.saveFile(shop)}>
          {work.isRunning(`file:${shop.shop_id}`) ? 'Готую файл…' : labelOf(shop.name)}
        </Button>
      ))}
    </div>
  )
}
