/*
 * Draws the rows in which a new seller picks where they sell. The choice lives in the wizard's
 * draft, and presses go back through its choose functions, so nothing is stored here. The first
 * row is always shown; a second one follows only for another marketplace or for an own site.
 */
import { optionsOf } from '@/core/collections'
import { BrandLogo } from '@/ui_kit/BrandLogo'
import { Button } from '@/ui_kit/Button'
import { GlassSeg, type SegOption } from '@/ui_kit/GlassSeg'
import type { Wizard } from './useWizard'
import { type Choice, ENGINES, type OtherMarket, type SiteEngine } from './wizard'

const PromMark = () => <BrandLogo brand="prom" size={18} radius={5} />
const RozetkaMark = () => <BrandLogo brand="rozetka" size={18} radius={5} />
/**
 * The value 'other' is not among these: off the phone it has a button of its own, which goes away
 * once it is chosen. On a phone the last two labels are shortened.
 */
const choices = (isPhone: boolean): SegOption<Choice>[] => [
  ['prom', 'Prom', PromMark],
  ['rozetka', 'Розетка', RozetkaMark],
  ['site', isPhone ? 'Сайт' : 'Свій сайт'],
  ['none', isPhone ? 'Без МП' : 'Без маркетплейсу'],
]
/**
 * Built once, as these labels are the same on every screen, unlike the two lists that depend on
 * isPhone.
 */
const OTHERS = optionsOf<OtherMarket>({ kasta: 'Kasta', epicentr: 'Епіцентр', olx: 'OLX', else: 'Інше' })
/**
 * The buttons follow the order in which ENGINES lists its keys. The cast is needed because
 * Object.keys is typed as plain strings.
 */
const engines = (isPhone: boolean) =>
  (Object.keys(ENGINES) as SiteEngine[]).map(
    (key): SegOption<SiteEngine> => [key, isPhone ? ENGINES[key].short : ENGINES[key].label],
  )

/** Where the seller sells. */
export function ChoiceRows({ wizard, isPhone }: { wizard: Wizard; isPhone: boolean }) {
  const { draft, choose, chooseOther, chooseEngine } = wizard
  // With undefined, GlassSeg falls back to its own default size.
  const size = isPhone ? 'sm' : undefined
  return (
    <div className="start-choices">
      <div>
        <GlassSeg
          size={size}
          ariaLabel="Де продаєте"
          options={choices(isPhone)}
          value={draft.choice}
          onChange={choose}
        />
        {!isPhone && draft.choice !== 'other' && (
          <Button size="lg" kind="ghost" onClick={() => choose('other')}>
            Kasta, Епіцентр, OLX
          </Button>
        )}
      </div>
      {draft.choice === 'other' && (
        <GlassSeg size={size} ariaLabel="Площадка" options={OTHERS} value={draft.other} onChange={chooseOther} />
      )}
      {draft.choice === 'site' && (
        <GlassSeg
          size={size}
          ariaLabel="На чому сайт"
          options={engines(isPhone)}
          value={draft.engine}
          onChange={chooseEngine}
        />
      )}
    </div>
  )
}
