import { Package } from 'lucide-react'
import { useEffect, useState } from 'react'
import { formatUah } from '@/core/format'
import type { EventDialogProps } from '@/core/shell'
import { channelColor, channelLabel } from '@/core/vocab/channels'
import { Dialog } from '@/ui_kit/Dialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Loaded } from '@/ui_kit/Loaded'
import { holdBodyClass } from '@/ui_kit/layers'
import { Panel } from '@/ui_kit/Panel'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { Toolbar } from '@/ui_kit/Screen'
import { Thumb } from '@/ui_kit/Thumb'
import { useSkuBreakdown, useTimeline } from './card/cardData'
import { ProductAiAdvice } from './card/ProductAiAdvice'
import { SkuSalesByFop } from './card/SkuSalesByFop'
import { DailySales, LastOrders, SalesKpis } from './card/salesSections'
import { CompetitorsPanel } from './competitors/CompetitorsPanel'
import { whole } from './figures'
import type { ProductTimelineRecord } from './sales'

const WINDOWS = [7, 30, 90, 365].map((days) => [String(days), `${days}д`] as const)
const LONGEST_SUBTITLE = 80
/** How high the sales by ФОП stand in pixels, with a card or two for each. */
const BY_FOP = 190

const USUAL_DAYS = 90
interface Props extends Omit<EventDialogProps<'open-product'>, 'shell'> {
  /** The days whose sales are shown, kept by who opens one card after the other. */
  period?: [number, (days: number) => void]
}
/** One listing: what to do with it, how it sells, and who else sells it. */
export default function ProductTimelineCard({ detail, period, onClose }: Props) {
  useEffect(() => holdBodyClass('has-fullscreen-modal'), [])
  const own = useState(USUAL_DAYS)
  return <Card key={detail.id} productId={detail.id} period={period ?? own} onClose={onClose} />
}

interface CardProps extends Required<Pick<Props, 'period'>> {
  productId: number
  onClose: () => void
}
function Card({ productId, period: [days, setDays], onClose }: CardProps) {
  const read = useTimeline(productId, days)
  // Only the sales hang on the window: without them the rest of the card stays.
  const [known, setKnown] = useState(read.data)
  if (read.data && read.data !== known) setKnown(read.data)
  const byFop = useSkuBreakdown(known?.product.sku, days)
  const name = known?.product.name || 'Деталі продажів і динаміка'
  const subtitle = name.length > LONGEST_SUBTITLE ? `${name.slice(0, LONGEST_SUBTITLE)}…` : name
  return (
    <Dialog icon={Package} title="Картка товару" subtitle={subtitle} maxWidth={1100} zIndex={1320} onClose={onClose}>
      <div className="lg-body prd prd-stack">
        <Loaded read={{ ...read, data: known }}>
          {(timeline) => (
            <>
              <ProductStrip {...timeline.product} />
              <ProductAiAdvice productId={productId} marketplace={timeline.product.marketplace} />
              {timeline.product.sku && (
                <ReservedPlace name="product:by-fop" usual={BY_FOP}>
                  <SkuSalesByFop read={byFop} windowDays={days} />
                </ReservedPlace>
              )}
              <Toolbar>
                <GlassSeg
                  size="sm"
                  ariaLabel="Вікно"
                  options={WINDOWS}
                  value={String(days)}
                  onChange={(chosen) => setDays(Number(chosen))}
                />
              </Toolbar>
              <Loaded read={read}>
                {(sales) => (
                  <div className="prd-stack" aria-busy={read.isStale}>
                    <SalesKpis {...sales} />
                    <DailySales {...sales} />
                  </div>
                )}
              </Loaded>
              <Competitors {...timeline} />
              {read.data && <LastOrders {...read.data} />}
            </>
          )}
        </Loaded>
      </div>
    </Dialog>
  )
}

const ProductStrip = ({
  name,
  sku,
  marketplace,
  price,
  quantity_in_stock,
  cost_price,
  main_image_url,
}: ProductTimelineRecord['product']) => (
  <div className="prd-row">
    {main_image_url && <Thumb url={main_image_url} size={56} />}
    <div className="prd-main">
      <h3>{name}</h3>
      <small>
        {sku || '—'} · <b style={{ color: channelColor(marketplace) }}>{channelLabel(marketplace)}</b> ·{' '}
        {formatUah(price)} · {quantity_in_stock} шт
        {cost_price !== null && ` · собівартість ${whole(cost_price)}`}
      </small>
    </div>
  </div>
)

function Competitors({ product: { id, marketplace, sku }, prom_twin }: ProductTimelineRecord) {
  if (marketplace === 'prom') return <CompetitorsPanel productId={id} marketplace="prom" />
  const article = sku ? ` (${sku})` : ''
  const twin = prom_twin && <CompetitorsPanel key={prom_twin.id} productId={prom_twin.id} marketplace="prom" />
  if (marketplace !== 'rozetka' && !twin)
    return (
      <Panel title="Конкуренти">
        <small>
          Моніторинг конкурентів зараз працює для Prom. Для цього товару немає Prom-лістингу з тим самим артикулом
          {article || ' — у товару не заданий артикул'}.
        </small>
      </Panel>
    )
  return (
    <>
      {marketplace === 'rozetka' ? (
        <CompetitorsPanel productId={id} marketplace="rozetka" />
      ) : (
        <small className="prd-box">
          Моніторинг конкурентів працює для Prom. Нижче — дані з вашого Prom-лістингу з тим самим артикулом{article}.
        </small>
      )}
      {twin}
    </>
  )
}
