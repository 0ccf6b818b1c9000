import { Check, Printer } from 'lucide-react'
import { useState } from 'react'
import { useNow } from '@/core/useNow'
import type { OrderDetail } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GradientSpinner } from '@/ui_kit/spinners'
import { type RzdProgress, WAIT_S } from '../rzdProgress'
import { printRzdLabel } from './printRzdLabel'

export function Progress({ progress }: { progress: RzdProgress | undefined }) {
  if (progress?.phase === 'submitting')
    return (
      <div className="rzd-progress" role="status" ref={bringIntoView}>
        <GradientSpinner />
        <b>Передаю заявку в Розетку…</b>
        <span>Відправляю запит на створення TTN</span>
      </div>
    )
  if (progress?.phase === 'waiting') return <Waiting since={progress.since} />
  if (progress?.phase === 'accepted')
    return (
      <div className="rzd-progress" data-accepted role="status" ref={bringIntoView}>
        <Check aria-hidden="true" />
        <b>Заявку прийнято</b>
        <span>
          Розетка ще обробляє запит. Номер ТТН з'явиться в картці замовлення через <b>1-5 хвилин</b>. Можна закрити це
          вікно.
        </span>
      </div>
    )
  return null
}

function Waiting({ since }: { since: number }) {
  const seconds = Math.min(WAIT_S, Math.max(0, Math.floor((useNow(1_000) - since) / 1_000)))
  return (
    <div className="rzd-progress" ref={bringIntoView}>
      <GradientSpinner />
      <b role="status">Розетка готує номер ТТН…</b>
      <span className="kx-tnum">
        Чекаю поки Розетка згенерує номер · {seconds}с / {WAIT_S}с
      </span>
      <i style={{ transform: `scaleX(${seconds / WAIT_S})` }} />
    </div>
  )
}

interface DoneProps {
  order: OrderDetail
  ttn: string
  note?: string
  onClose: () => void
}
export function Done({ order, ttn, note, onClose }: DoneProps) {
  const [problem, setProblem] = useState('')
  return (
    <div className="lg-body">
      <div className="rzd-done" role="status">
        <Check size={34} aria-hidden="true" />
        <b>ТТН створено</b>
        <output className="kx-mono">{ttn}</output>
        {note && <p className="kx-hint">{note}</p>}
        <div className="wb-buttons">
          <Button
            icon={Printer}
            size="lg"
            disabled={!order.shop_id}
            onClick={() => {
              setProblem('')
              printRzdLabel(ttn, order.shop_id, { title: ttn, name: `rz-${ttn}.pdf` }, (text) =>
                setProblem(`Друк: ${text}`),
              )
            }}
          >
            Друк наклейки
          </Button>
          <Button size="lg" kind="primary" onClick={onClose}>
            Готово
          </Button>
        </div>
      </div>
      <ErrorNote>{problem}</ErrorNote>
    </div>
  )
}
