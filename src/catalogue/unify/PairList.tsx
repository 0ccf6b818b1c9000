import { ArrowRight } from 'lucide-react'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { KXCheck } from '@/ui_kit/KXCheck'
import { Loading } from '@/ui_kit/Loaded'
import { Thumb } from '@/ui_kit/Thumb'
import { pairKey, type SkuUnifyPair } from '../skuUnify'
import { count, UNIFY_TIERS } from './unifyTexts'
import type { Unifying } from './useUnifying'

interface Props {
  pairs: readonly SkuUnifyPair[]
  /** How many further pairs there are. */
  more: number
  /** The pairs are those of the last filter. */
  isStale: boolean
  work: Unifying
  onMore: () => void
}

export function PairList({ pairs, more, isStale, work, onMore }: Props) {
  const isPhone = useIsMobile()
  if (pairs.length === 0) return isStale ? <Loading /> : <p className="kx-waiting">Пар не знайдено.</p>
  return (
    <div className="unify-pairs" inert={isStale}>
      {pairs.map((pair) => (
        // biome-ignore lint/a11y/noLabelWithoutControl: the box inside is its control
        <label key={pairKey(pair)} className="unify-pair" title={pair.reason}>
          <KXCheck
            ariaLabel="Вибрати пару"
            checked={work.isChosen(pair)}
            onChange={(isOn) => work.choose(pair, isOn)}
          />
          <Thumb url={pair.prom_image} />
          <span className="unify-card">
            <b>{pair.prom_name}</b>
            <small>
              Prom №{pair.product_id} · {pair.prom_sku ? `арт. ${pair.prom_sku}` : 'без артикулу'}
            </small>
          </span>
          {!isPhone && <ArrowRight size={15} />}
          <span className="unify-site">
            <b className="kx-mono">{isPhone ? `→ ${pair.sku}` : pair.sku}</b>
            <small>{pair.source_name}</small>
          </span>
          <span className="unify-confidence">
            <b data-tier={pair.tier}>{Math.round(pair.confidence * 100)}%</b>
            <small>{isPhone ? UNIFY_TIERS[pair.tier] : pair.reason}</small>
          </span>
        </label>
      ))}
      {more > 0 && <Button onClick={onMore}>Показати ще ({count(more)})</Button>}
    </div>
  )
}
