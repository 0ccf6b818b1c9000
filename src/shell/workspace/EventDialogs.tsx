import {
  Component,
  type ComponentType,
  memo,
  type ReactNode,
  Suspense,
  useCallback,
  useDeferredValue,
  useEffect,
  useRef,
  useState,
} from 'react'
import { onEvent, sendEvent, showToast } from '@/core/events'
import { loadable } from '@/core/loading/loadable'
import type { EventDialogEntry, EventDialogProps, MountedEntry, ShellContext } from '@/core/shell'
import { EVENT_DIALOGS, MOUNTED } from '../mounted'
import Progress from './Progress'
import { useIsSettled } from './settled'

const needed = MOUNTED.filter(({ isNeeded = () => true }) => isNeeded())
const parts = needed.map((entry) => ({ entry, Part: loadable(entry.load) }))
const dialogs = EVENT_DIALOGS.map((entry) => ({ entry, Dialog: loadable(entry.load) }))

/** The parts that are on every page, and the dialogs that events open. The menu and the next page don't wait for them. */
export default function EventDialogs({ shell }: { shell: ShellContext }) {
  return <Parts shell={useDeferredValue(shell)} />
}

const Parts = memo(function Parts({ shell }: { shell: ShellContext }) {
  return (
    <>
      {parts.map(({ entry, Part }) => (
        <Mounted key={entry.key} hears={entry.hears} Part={Part} shell={shell} />
      ))}
      {dialogs.map(({ entry, Dialog }) => (
        <OnEvent key={entry.event} {...entry}>
          {(detail, onClose) => <Dialog detail={detail} shell={shell} onClose={onClose} />}
        </OnEvent>
      ))}
    </>
  )
})

const tellOfFailure = () =>
  showToast({ ok: false, title: 'Не вдалося відкрити', text: 'Спробуйте ще раз або перезавантажте сторінку.' })

interface OnEventProps extends Pick<EventDialogEntry, 'event' | 'accepts'> {
  children: (detail: EventDialogProps['detail'], onClose: () => void) => ReactNode
}
function OnEvent({ event, accepts, children }: OnEventProps) {
  const [opened, setOpened] = useState<{ detail: EventDialogProps['detail']; count: number } | null>(null)
  // Goes on while nothing is open: a dialog that closes and one that opens in the same moment are two.
  const count = useRef(0)
  useEffect(
    () =>
      onEvent(event, (detail) => {
        if (!accepts || accepts(detail)) setOpened({ detail, count: ++count.current })
      }),
    [event, accepts],
  )
  if (!opened) return null
  const close = () => setOpened((now) => (now === opened ? null : now))
  return (
    <PartBoundary
      key={opened.count}
      onCrash={() => {
        close()
        tellOfFailure()
      }}
    >
      <Suspense fallback={<Progress />}>{children(opened.detail, close)}</Suspense>
    </PartBoundary>
  )
}

interface MountedProps extends Pick<MountedEntry, 'hears'> {
  Part: ComponentType<ShellContext>
  shell: ShellContext
}
/**
 * An event that comes before the part's bundle fetches the bundle, and is sent again once the part listens. A part that
 * has failed is tried anew with the next event, and when the connection is back.
 */
function Mounted({ hears, Part, shell }: MountedProps) {
  const isSettled = useIsSettled()
  const [isWanted, setWanted] = useState(false)
  // Not state: an event may come while the part is being drawn, and the part must still hear it.
  const early = useRef<(() => void) | null>(null)
  const isHere = useRef(false)
  const hasFailed = useRef(false)
  const [attempt, setAttempt] = useState(0)
  const tryAgain = useCallback(() => {
    if (hasFailed.current) setAttempt((last) => last + 1)
    hasFailed.current = false
  }, [])
  useEffect(() => {
    window.addEventListener('online', tryAgain)
    return () => window.removeEventListener('online', tryAgain)
  }, [tryAgain])
  useEffect(() => {
    const undo = hears?.map((event) =>
      onEvent(event, (detail) => {
        // Name and detail belong together, which the types lose here: any one event stands for all.
        if (isHere.current) return
        early.current = () => sendEvent(event as 'open-order', detail as { q: string })
        setWanted(true)
        tryAgain()
      }),
    )
    return () => {
      for (const one of undo ?? []) one()
    }
  }, [hears, tryAgain])
  if (!isSettled && !isWanted) return null
  return (
    <PartBoundary
      key={attempt}
      onCrash={() => {
        hasFailed.current = true
        isHere.current = false
        // It was for then, not for whenever the part comes.
        early.current = null
        setWanted(false)
        if (isWanted) tellOfFailure()
      }}
    >
      <Suspense fallback={isWanted && <Progress />}>
        <Part {...shell} />
        <Listening
          onMount={() => {
            isHere.current = true
            early.current?.()
            early.current = null
          }}
        />
      </Suspense>
    </PartBoundary>
  )
}

/** Its effect runs after those of the part before it. */
function Listening({ onMount }: { onMount: () => void }) {
  const latest = useRef(onMount)
  latest.current = onMount
  useEffect(() => latest.current(), [])
  return null
}

/** What is no page of its own must not take the page along when it fails. */
class PartBoundary extends Component<{ onCrash?: () => void; children: ReactNode }, { isCrashed: boolean }> {
  override state = { isCrashed: false }
  static getDerivedStateFromError() {
    return { isCrashed: true }
  }
  override componentDidCatch(problem: unknown) {
    console.error('Part crash:', problem)
    this.props.onCrash?.()
  }
  override render() {
    return this.state.isCrashed ? null : this.props.children
  }
}
