/*
 * Gathers the less used phone filters into titled sections of a modal sheet. Changes go through
 * `update` at once, so there is nothing to confirm and closing the sheet discards nothing.
 */
import { SlidersHorizontal } from 'lucide-react'
import type { ReactNode } from 'react'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import {
  AwaitingChip,
  CrmStatusFilter,
  DeliverySelect,
  type FilterProps,
  LowBuyoutChip,
  PackedSegment,
  ReturnsChip,
} from './filterControls'

/**
 * Whoever renders the sheet owns its open state and supplies the saved views as children.
 */
interface Props extends FilterProps {
  open: boolean
  onClose: () => void
  /** The saved views. */
  children: ReactNode
}

export default function FiltersSheet({ open, onClose, children, ...props }: Props) {
  // A section is left out together with its heading when its chips have no use: the fiscal one
  // without `hasFiscal`, the returns one while the count is undefined. A count of 0 is still a
  // known count and keeps the section.
  const { filters, update, hasFiscal, returnsCount } = props
  return (
    <LiquidGlassModal open={open} onClose={onClose} maxWidth={460}>
      <LGHeader icon={SlidersHorizontal} title="Фільтри — Замовлення" onClose={onClose} />
      <div className="ord-sheet">
        <Section title="Доставка">
          <DeliverySelect filters={filters} update={update} allLabel="Усі доставки" />
          <CrmStatusFilter {...props} allLabel="Усі внутрішні статуси" />
        </Section>
        <Section title="Запаковано">
          <PackedSegment filters={filters} update={update} />
        </Section>
        {hasFiscal && (
          <Section title="Фіскалізація">
            <AwaitingChip {...props} />
            <LowBuyoutChip {...props} />
          </Section>
        )}
        {returnsCount !== undefined && (
          <Section title="Повернення на склад">
            <ReturnsChip {...props} />
          </Section>
        )}
        <Section title="Збережені види">{children}</Section>
      </div>
    </LiquidGlassModal>
  )
}

/**
 * The sheet's sections share this frame, so a heading stays tied to the controls under it.
 */
const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section>
    <h3 className="lg-label">{title}</h3>
    <div>{children}</div>
  </section>
)
