import { useState } from 'react'
import { decimalComma } from '@/core/format'
import { PARCEL_PRESETS, type ParcelDims } from '@/core/vocab/delivery'
import { TextField } from '@/ui_kit/Field'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { presetOf, readSides, volumetricWeight } from './sizes'
import '../waybills.css'
import './ParcelSizePicker.css'

const OPTIONS = [...PARCEL_PRESETS.map(([key]) => [key, decimalComma(key)] as const), ['custom', 'Свої'] as const]
const SIDES = ['Довжина, см', 'Ширина, см', 'Висота, см']

interface Props {
  dims: ParcelDims
  onChange: (dims: ParcelDims) => void
}
/** The box of a parcel: one of the usual ones, or sides of its own. */
export function ParcelSizePicker({ dims, onChange }: Props) {
  const [isOwn, setOwn] = useState(false)
  const preset = presetOf(dims)
  const shown = isOwn || !preset ? 'custom' : preset[0]
  return (
    <div className="wb-size">
      <GlassSeg
        size="sm"
        ariaLabel="Розмір коробки"
        options={OPTIONS}
        value={shown}
        onChange={(key) => {
          const [, ...sides] = PARCEL_PRESETS.find(([one]) => one === key) ?? []
          setOwn(sides.length === 0)
          if (sides.length === 3) onChange(sides)
        }}
      />
      {shown === 'custom' && (
        <OwnSides
          dims={dims}
          onChange={(sides) => {
            // With the next side still to be typed they may be those of a usual box.
            setOwn(true)
            onChange(sides)
          }}
        />
      )}
      <p className="kx-hint">
        Коробка {dims.join('×')} см — об'ємна вага {decimalComma(volumetricWeight(dims))} кг. НП рахує доставку за
        більшою з фактичної та об'ємної ваги.
      </p>
    </div>
  )
}

function OwnSides({ dims, onChange }: Props) {
  const [given, setGiven] = useState(dims)
  const [texts, setTexts] = useState(() => dims.map(String))
  if (dims.some((side, index) => side !== given[index])) {
    setGiven(dims)
    // What the goods need may be known late, when a side is being typed.
    setTexts(texts.map((text, index) => (text === String(given[index]) ? String(dims[index]) : text)))
  }
  function handleBlur() {
    const sides = readSides(texts)
    setTexts((sides ?? dims).map(String))
    if (sides?.some((side, index) => side !== dims[index])) onChange(sides)
  }
  return (
    <div className="wb-sides">
      {SIDES.map((label, index) => (
        <TextField
          key={label}
          label={label}
          inputMode="numeric"
          value={texts[index] ?? ''}
          onChange={(text) => setTexts(texts.with(index, text))}
          onBlur={handleBlur}
        />
      ))}
    </div>
  )
}
