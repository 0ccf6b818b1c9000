import type { SkuUnifyList } from '../skuUnify'
import { count, UNIFY_TIERS } from './unifyTexts'

const COUNTERS = [
  ['prom_total', 'Карток Prom'],
  ['linked', 'Вже зведено'],
  ['sure', UNIFY_TIERS.sure],
  ['likely', UNIFY_TIERS.likely],
  ['check', UNIFY_TIERS.check],
  ['no_pair', 'Без пари'],
] as const

export const UnifyCounters = ({ stats }: Pick<SkuUnifyList, 'stats'>) => (
  <dl className="unify-counters">
    {COUNTERS.map(([key, label]) => (
      <div key={key} className="lg-section">
        <dt>{label}</dt>
        <dd data-tier={key}>{count(stats[key])}</dd>
      </div>
    ))}
  </dl>
)
