/*
 * Draws cards, a table and list rows filled with fixed sample data, so that they can be looked at
 * without a server. Only the table reacts: a tick box changes one piece of state and a click on a
 * row another, and both are compared with the row's id on the next render. Everything else is
 * static markup that carries the kit's class names.
 */
import { useState } from 'react'
import { KpiCard } from '../KpiCard'
import { KXCheck } from '../KXCheck'
import { Thumb } from '../Thumb'
import { Section, Show } from './Show'

/**
 * Each row is id, buyer, item, sum, tone, status, and the table unpacks it by position, so a new
 * column must keep this order. The const assertion makes every row a tuple of a known length. The
 * id must be unique: it is the React key and also what ticks and selection are matched by. The
 * tone becomes a class of the pill: 'warn' gives "glass-pill warn".
 */
const ROWS = [
  ['№318', 'Олена Ковальчук', 'Лампа настільна «Затишок», бежева', '1 250 ₴', 'success', 'Доставлено'],
  ['№317', 'Ігор Мельник', 'Чохол для телефона, 2 шт.', '480 ₴', 'info', 'В дорозі'],
  ['№316', 'Наталія Шевчук', 'Рюкзак міський 20 л', '2 190 ₴', 'warn', 'Очікує оплати'],
  ['№315', 'Юрій Бондаренко', 'Килимок для йоги', '790 ₴', 'danger', 'Повернення'],
] as const

export default function Surfaces() {
  // Ids of the ticked rows, in the order they were ticked. A change builds a new array, since
  // React skips a state that is the same object: ticking №315 gives ['№317', '№315'], and
  // unticking №317 then leaves ['№315'].
  const [ticked, setTicked] = useState(['№317'])
  // One id, not a list: a click on another row moves the selection there, and a second click on
  // the same row keeps it. It is apart from the ticks, so a row may be selected without being
  // ticked.
  const [opened, setOpened] = useState('')
  return (
    <Section title="Поверхні й дані">
      <Show name="KpiCard" wide>
        <KpiCard label="Продажі за 30 днів" value="184 320 ₴" sub="+12 % до попереднього" accent="var(--prom)" />
        <KpiCard label="Прибуток" value="41 870 ₴" valueColor="var(--good-ink)" hint="22,7 %" sub="після комісій" />
        <KpiCard label="Повернення" value="7" size="sm" valueColor="var(--negative)" />
        <KpiCard label="Склад" value="1 204 500 ₴" size="lg" />
      </Show>
      <Show name="kx-table" wide>
        <div className="kx-card" style={{ overflow: 'hidden' }}>
          <div style={{ overflowX: 'auto' }}>
            <table className="kx-table" style={{ minWidth: 720 }}>
              <thead>
                <tr>
                  <th style={{ width: 44 }} aria-label="Вибір" />
                  <th style={{ width: 80 }}>№</th>
                  <th>Покупець</th>
                  <th>Товар</th>
                  <th style={{ width: 140 }}>Статус</th>
                  <th className="num" style={{ width: 110 }}>
                    Сума
                  </th>
                </tr>
              </thead>
              <tbody>
                {ROWS.map(([id, buyer, item, sum, tone, status]) => (
                  <tr key={id} className="row" aria-selected={id === opened} onClick={() => setOpened(id)}>
                    <td>
                      <KXCheck
                        checked={ticked.includes(id)}
                        onChange={(next) => setTicked(next ? [...ticked, id] : ticked.filter((one) => one !== id))}
                        ariaLabel={`Вибрати ${id}`}
                      />
                    </td>
                    <td>{id}</td>
                    <td>{buyer}</td>
                    <td>
                      <div style={{ display: 'flex', alignItems: 'center', gap: 10 }}>
                        <Thumb size={32} /> {item}
                      </div>
                    </td>
                    <td>
                      <span className={`glass-pill ${tone}`}>{status}</span>
                    </td>
                    <td className="num">{sum}</td>
                  </tr>
                ))}
              </tbody>
            </table>
          </div>
        </div>
      </Show>
      <Show name="kx-card" wide>
        <div className="kx-card" style={{ padding: 18 }}>
          kx-card
        </div>
        <div className="kx-card kx-accent" style={{ padding: 18 }}>
          kx-card kx-accent
        </div>
        <div className="glass-card" style={{ padding: 18 }}>
          glass-card
        </div>
        <div className="lg-section" style={{ padding: 18 }}>
          lg-section
        </div>
        <div className="kx-glass-card" style={{ padding: 18 }}>
          kx-glass-card
        </div>
        <button
          type="button"
          className="kx-pos-tile kx-card"
          style={{ padding: 18, textAlign: 'left', color: 'inherit' }}
        >
          kx-pos-tile
        </button>
      </Show>
      <Show name="lg-row" wide>
        <div>
          <div className="lg-row active">
            <Thumb /> Розмова з Оленою
          </div>
          <div className="lg-row">
            <Thumb /> Розмова з Ігорем
          </div>
        </div>
      </Show>
    </Section>
  )
}
