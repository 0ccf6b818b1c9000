/*
 * Shows one video job from queue to download. The job's status decides the middle of the card: a
 * progress bar while active, the error after a failure, the player once done. The idea, the spoken
 * text and the warning depend on their own data instead, so they can appear beside any status.
 * Nothing is fetched or kept here; the card follows the job record it is given.
 */
import { Download } from 'lucide-react'
import { safeHref } from '@/core/safeLink'
import { ButtonLink } from '@/ui_kit/Button'
import { Note } from '../AdsControls'
import { type CreativeJobRecord, isJobActive } from '../generation'
import { JobPill } from '../generators/generatorParts'

const FALLBACK = 'Сервіс монтажу був недоступний — зробили простий ролик без озвучки. Спробуйте пізніше ще раз.'

/**
 * Renders nothing until the chosen concept has a big idea. The other fields of the concept are
 * optional, and each gets its line only when filled.
 */
function Idea({ job: { concept, concepts = [] } }: { job: CreativeJobRecord }) {
  if (!concept?.big_idea) return null
  // Leaves the runners-up: neither the chosen concept nor the rejected ones. A total score of 0 or
  // a missing one is printed as no score at all.
  const others = concepts.filter(({ id, rejected }) => id !== concept.id && !rejected)
  return (
    <details open>
      <summary>Ідея ролика</summary>
      <p>
        <b>{concept.big_idea}</b>
      </p>
      {concept.hook_screen && <p>Хук: «{concept.hook_screen}»</p>}
      {concept.emotional_core && <p>Що відчуває глядач: {concept.emotional_core}</p>}
      {others.length > 0 && (
        <ol className="ah-hint">
          {others.map(({ id, big_idea, scores }) => (
            <li key={id}>
              {big_idea}
              {scores?.total ? ` · ${scores.total}/60` : ''}
            </li>
          ))}
        </ol>
      )}
    </details>
  )
}

export function MotionJobCard({ job }: { job?: CreativeJobRecord }) {
  if (!job) return null
  // Either false or a usable address, so it gates the player and also feeds it. A finished job
  // whose address safeHref turns down shows no player and no download button.
  const video = job.status === 'done' && safeHref(job.video_url)
  // A fallback outranks a voice error, so one warning at most is shown. It does not hide the
  // video, since a fallback job may still have one.
  const warning = job.fallback ? FALLBACK : job.voice_error
  const lines = job.script?.lines ?? []
  // Progress arrives as a fraction and is scaled for the bar: 0.42 becomes 42 of 100. Script lines
  // are keyed by position because two of them may be the same text.
  return (
    <div className="ah-motion-job">
      <div className="ah-stack">
        <div className="ah-row">
          <JobPill job={job} placeSuffix="-й у черзі" />
          {job.template_label} · голос {job.voice_label}
        </div>
        {job.angle?.title && (
          <p>
            Підхід: <b>{job.angle.title}</b>
          </p>
        )}
        {isJobActive(job) && (
          <>
            <progress
              className="ah-progress"
              max={100}
              value={Math.round(job.progress * 100)}
              aria-label={job.status_label}
            />
            <p className="ah-hint">
              Дослідження товару і монтаж займають 1–4 хвилини. Можна закрити сторінку — ролик зʼявиться в креативах.
            </p>
          </>
        )}
        {job.status === 'failed' && <p data-ink="bad">{job.error}</p>}
        {warning && <Note tone="warn">{warning}</Note>}
        <Idea job={job} />
        {lines.length > 0 && (
          <details>
            <summary>Текст озвучки</summary>
            <ol>
              {[...lines.entries()].map(([place, line]) => (
                <li key={place}>{line}</li>
              ))}
            </ol>
          </details>
        )}
      </div>
      {video && (
        <div className="ah-stack">
          {/* biome-ignore lint/a11y/useMediaCaption: its text stands beside it */}
          <video src={video} poster={safeHref(job.thumb_url)} preload="metadata" controls playsInline />
          <ButtonLink icon={Download} size="lg" href={video} download>
            Завантажити
          </ButtonLink>
        </div>
      )}
    </div>
  )
}
