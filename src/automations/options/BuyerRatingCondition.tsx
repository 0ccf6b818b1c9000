/*
 * Draws the rows of a condition on the buyer's rating, on a missing rating and on the carrier. It
 * keeps no state: values come from conditions, and each press reports only the fields it changes,
 * which the parent has to merge into the rest. With withLow the two sets of rating chips exclude
 * each other, since choosing in one sets the field of the other to null.
 */
import { optionsOf } from '@/core/collections'
import { ChooseOne, ChooseSome, OptionRow } from '../parts/pieces'
import { CARRIER_OPTIONS, LOW_RATING_OPTIONS, RATING_OPTIONS, type RatingFilter } from '../rule'

interface Props {
  conditions: RatingFilter
  onChange: (fields: RatingFilter) => void
  /** Offers the choices that ask for a low rating. */
  withLow?: boolean
  /**
   * Labels for a buyer without a rating: the first stores null, the second 'skip'.
   */
  verbs?: [act: string, skip: string]
}

export function BuyerRatingCondition({ conditions, onChange, withLow, verbs = ['Виконувати', 'Пропускати'] }: Props) {
  const { rating, buyer, no_rating, carriers } = conditions
  // A low rating chosen in buyer changes the note, and below it makes the value of the first chips
  // undefined rather than null. With null the "any" chip would light up beside the low one.
  const note = buyer
    ? 'Лише замовлення Розетки — Prom рейтинг покупця не передає'
    : 'Рейтинг дає лише Розетка; Prom цим не фільтрується'
  return (
    <>
      <OptionRow caption="Рейтинг покупця" title="Рейтинг викупу, який Розетка показує для кожного покупця" note={note}>
        <ChooseOne<RatingFilter['rating']>
          options={[[null, 'Будь-який'], ...optionsOf(RATING_OPTIONS)]}
          value={buyer ? undefined : (rating ?? null)}
          onChange={(key) => onChange({ rating: key, ...(withLow && { buyer: null }) })}
        />
        {withLow && (
          <ChooseOne
            options={optionsOf(LOW_RATING_OPTIONS)}
            value={buyer}
            onChange={(key) => onChange({ buyer: key, rating: null })}
          />
        )}
      </OptionRow>
      <OptionRow caption="Немає рейтингу">
        <ChooseOne<'skip' | null>
          options={[
            [null, verbs[0]],
            ['skip', verbs[1]],
          ]}
          value={no_rating ?? null}
          onChange={(key) => onChange({ no_rating: key })}
        />
      </OptionRow>
      <OptionRow caption="Перевізник">
        <ChooseSome
          options={optionsOf(CARRIER_OPTIONS)}
          chosen={carriers}
          onChange={(keys) => onChange({ carriers: keys })}
        />
        {!carriers?.length && <span className="kx-hint">будь-який</span>}
      </OptionRow>
    </>
  )
}
