/*
 * Shows the stored AI advice for one product and lets the user generate a new one. On mount it
 * asks without force and keeps the answer only if it is marked as cached; the button asks with
 * force through useWrite, which supplies the busy state and the error text. Both paths fill the
 * same state, from which the hint, the button's label and the body are drawn.
 */
import { Sparkles } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { formatDayTime } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Panel } from '@/ui_kit/Panel'
import { Pill } from '@/ui_kit/Pill'
import { priorityTone } from '../decision'
import { ADVICE_ACTION_LABELS, type ProductAdvice, type ProductAdviceRecord } from '../sales'
import { askAdvice } from './cardData'

/** It lives for one product, so a late answer never reaches another. */
export function ProductAiAdvice({ productId, marketplace }: { productId: number; marketplace: string }) {
  const [advice, setAdvice] = useState<ProductAdviceRecord | null>(null)
  const { write, isBusy, error } = useWrite()
  // This read fails silently: the empty handler swallows a rejection, the panel stays on its
  // invitation to generate, and the error note speaks only of the button's request.
  useEffect(() => {
    // The updater keeps advice that is already there. If a forced answer lands first, the slower
    // stored one is dropped instead of overwriting it.
    askAdvice(productId, marketplace, false).then(
      (stored) => stored.cached && setAdvice((newer) => newer ?? stored),
      () => {},
    )
  }, [productId, marketplace])

  return (
    <Panel
      title="AI-аналіз товару"
      hint={advice ? `оновлено ${formatDayTime(advice.generated_at)}` : 'не згенеровано'}
      actions={
        <Button
          kind={advice ? undefined : 'primary'}
          disabled={isBusy}
          onClick={() => write(async () => setAdvice(await askAdvice(productId, marketplace, true)))}
        >
          <Sparkles size={14} className={isBusy ? 'kx-spin' : undefined} aria-hidden="true" />
          {isBusy ? 'Kdx думає…' : advice ? 'Оновити' : 'Згенерувати'}
        </Button>
      }
    >
      <ErrorNote error={error && `Помилка: ${error}`} />
      {!advice && !isBusy && !error && (
        <small>
          Натисни «Згенерувати» — AI проаналізує цей товар (продажі, склад, конкурентів, маржу) і дасть конкретну дієву
          пораду. Кешується на 24 год — повторні кліки безкоштовно.
        </small>
      )}
      {advice?.ai && <Advice {...advice.ai} />}
    </Panel>
  )
}

/**
 * An action with no entry in ADVICE_ACTION_LABELS is shown as its raw code. Steps are keyed by
 * their text, which therefore has to be unique within one advice.
 */
const Advice = ({ severity, action, headline, reasoning, specific_steps, expected_outcome }: ProductAdvice) => (
  <>
    <div className="prd-inline">
      <Pill tone={priorityTone(severity)}>
        {severity.toUpperCase()} · {ADVICE_ACTION_LABELS[action] ?? action}
      </Pill>
      <b className="prd-large">{headline}</b>
    </div>
    <p>{reasoning}</p>
    {specific_steps.length > 0 && (
      <div>
        <h3>Кроки</h3>
        <ol className="prd-steps">
          {specific_steps.map((step) => (
            <li key={step}>{step}</li>
          ))}
        </ol>
      </div>
    )}
    {expected_outcome && (
      <div className="prd-box">
        <p>
          <b>Очікуваний результат:</b> {expected_outcome}
        </p>
      </div>
    )}
  </>
)
