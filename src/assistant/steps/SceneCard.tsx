/*
 * Draws one scene of the assistant from plain data: clips, title, typed text, points, choices and
 * buttons, each shown only if the scene has it, save for title and text. Presses aren't handled
 * here; the code of the pressed choice or button goes to onRun. Choice and Segments are exported
 * for use outside a scene.
 */
import { ArrowRight, Check, Compass, Settings2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from '@/ui_kit/Button'
import { INTRO_FILM, MascotClip, posterOf } from '../mascot/MascotClip'
import { TypedText } from '../mascot/TypedText'
import type { AssistantScene } from './scene'
import './steps.css'

interface Props {
  scene: AssistantScene
  onRun: (code: string) => void
  /** Stands after the buttons. */
  children?: ReactNode
}

/**
 * Codes serve as keys too, so they must differ among the choices, and among the buttons, of one
 * scene.
 */
export function SceneCard({ scene, onRun, children }: Props) {
  const { clip, video, intro, title, text, points, choices, actions } = scene
  // The key on the video mounts a fresh clip for each source, since MascotClip keeps a past
  // failure and the sound setting in its state. The title gets a new element whenever its words
  // change.
  return (
    <div className="gb-stack">
      {clip && <MascotClip from={clip[0]} to={clip[1]} />}
      {video && <MascotClip key={video} from={0} to={11.9} source={video} poster={posterOf(video)} />}
      {intro && <MascotClip from={0} to={44.9} source={INTRO_FILM} poster={posterOf(INTRO_FILM)} />}
      <h3 key={title} className="gb-title">
        {title}
      </h3>
      <TypedText text={text} />
      {points && (
        <ul className="gb-points">
          {points.map((point, place) => (
            <li key={point} style={{ transitionDelay: `${place * 80}ms` }}>
              <Check size={14} aria-hidden /> {point}
            </li>
          ))}
        </ul>
      )}
      {choices?.map((choice, place) => (
        <Choice key={choice.go} {...choice} isMain={place === 0} onPress={() => onRun(choice.go)} />
      ))}
      {actions && (
        <div className="gb-buttons" data-fill>
          {actions.map(([label, code, primary]) => (
            <Button key={code} size="lg" kind={primary ? 'primary' : undefined} onClick={() => onRun(code)}>
              {label} {primary && <ArrowRight size={14} aria-hidden />}
            </Button>
          ))}
        </div>
      )}
      {children}
    </div>
  )
}

interface ChoiceProps {
  icon: 'tour' | 'setup'
  title: string
  sub: string
  isMain?: boolean
  /**
   * Stands at the end of the button in place of the arrow, hidden from screen readers.
   */
  sign?: ReactNode
  onPress: () => void
}
/**
 * Without isMain the data attribute is left out altogether, as `false` would still be written as
 * text and match a selector for its presence.
 */
export const Choice = ({ icon, title, sub, isMain, sign = <ArrowRight size={15} />, onPress }: ChoiceProps) => (
  <button type="button" className="gb-choice" data-main={isMain || undefined} onClick={onPress}>
    {icon === 'tour' ? <Compass size={20} aria-hidden /> : <Settings2 size={20} aria-hidden />}
    <span>
      <b>{title}</b> <small>{sub}</small>
    </span>
    <i aria-hidden>{sign}</i>
  </button>
)

/**
 * The segment after the done ones is the current one: with done 2 of 5, places 0 and 1 are done, 2
 * is current, 3 and 4 are plain. When done equals total, none is current. Screen readers get the
 * label instead of the segments.
 */
export const Segments = ({
  done,
  total,
  label,
  hint,
}: {
  done: number
  total: number
  label: string
  hint?: string
}) => (
  <div className="gb-segments" role="img" aria-label={label} title={hint}>
    {Array.from({ length: total }, (_, place) => place).map((place) => (
      <i key={place} data-done={place < done || undefined} data-current={place === done || undefined} />
    ))}
  </div>
)
