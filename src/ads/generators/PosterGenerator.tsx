/*
 * Lets the user order posters for one product in several styles and sizes. The stored choices are
 * narrowed to what the server's style list offers, and that narrowed pair drives the marked tiles,
 * the poster count and the request alike. The button hands generate to write, which tracks the
 * busy state and the error shown below it; the jobs are reread through rereadJobs.
 */
import { Sparkles } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { toggled } from '@/core/collections'
import { safeHref } from '@/core/safeLink'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '../AdsControls'
import { adsCount } from '../adsFormat'
import { rereadJobs, startJob, usePosterStyles } from '../creativeData'
import type { Choice } from '../generation'
import { Group, Panel, ReadState, Tick, Tile } from '../hub/parts'
import { type GeneratorProps, useChosenProject, useStoredChoices } from './generatorParts'

const HINT =
  'Рекламні постери в стилі: ШІ малює лише фон, товар — ваше справжнє фото (не «пливе»), текст українською пишемо з перевірених фактів. Приклади — на DJI Mic Mini.'

/**
 * Until the offer has loaded, the keys pass unchanged, so stored choices are not lost while
 * waiting. Later, with keys a and b and only b offered, the result is b.
 */
const offeredOf = (keys: string[], offered: readonly Choice[] | undefined) =>
  offered ? keys.filter((key) => offered.some((one) => one.key === key)) : keys

export function PosterGenerator(props: GeneratorProps) {
  const { project, field } = useChosenProject(props)
  // An empty stored list gets the defaults as well, but only when the panel mounts: during use the
  // last style can be unticked, and then the count is 0 and the button is disabled.
  const [chosen, change] = useStoredChoices<{ styles: string[]; sizes: string[] }>('adshub_poster', (stored) => ({
    styles: stored.styles?.length ? stored.styles : ['minimal', 'adcreative'],
    sizes: stored.sizes?.length ? stored.sizes : ['4x5'],
  }))
  const offered = usePosterStyles()
  // What is no longer offered could not be taken back.
  const styles = offeredOf(chosen.styles, offered.data?.styles)
  // A toggle starts from this narrowed list, not from the stored one, so the next change also
  // drops withdrawn keys from storage.
  const sizes = offeredOf(chosen.sizes, offered.data?.sizes)
  const { write, isBusy, error } = useWrite({ reread: rereadJobs })
  // Every style is made in every size: 2 styles in 1 size are 2 posters, and either list being
  // empty gives 0.
  const count = styles.length * sizes.length
  const orderLine = count > 0 ? adsCount(count, 'постер', 'постери', 'постерів') : 'Оберіть стиль і формат'

  async function generate() {
    // Sends the narrowed lists rather than the stored choices. If this rejects, the toast after it
    // is skipped and the failure goes on to write.
    await startJob('posters', project, { styles, sizes })
    props.toast('Додано в чергу — постери зʼявляться нижче за 1–2 хв')
  }

  return (
    <Panel label="[ ПОСТЕРИ ]" hint={HINT}>
      {field}
      <Group label="Стиль" note="можна кілька">
        <ReadState read={offered} />
        <div className="ah-tiles">
          {offered.data?.styles.map(({ key, label, example }) => (
            <Tile key={key} isChosen={styles.includes(key)} onClick={() => change({ styles: toggled(styles, key) })}>
              <img src={safeHref(example)} alt="" loading="lazy" />
              <b>{label}</b>
            </Tile>
          ))}
        </div>
      </Group>
      <Group label="Формат">
        <div className="ah-row">
          {offered.data?.sizes.map(({ key, label }) => (
            <Tick key={key} checked={sizes.includes(key)} onChange={() => change({ sizes: toggled(sizes, key) })}>
              {label}
            </Tick>
          ))}
        </div>
      </Group>
      <div className="ah-row">
        <Button
          size="lg"
          kind="primary"
          icon={Sparkles}
          isBusy={isBusy}
          disabled={!project || count === 0}
          onClick={() => write(generate)}
        >
          Створити постери
        </Button>
        <span className="ah-hint">{project ? orderLine : 'Оберіть товар'}</span>
      </div>
      <ErrorNote error={error} />
    </Panel>
  )
}
