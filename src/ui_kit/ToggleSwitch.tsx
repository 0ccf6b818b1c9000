import './ToggleSwitch.css'

/** A picture of a switch: the row around it takes the press. */
export function ToggleSwitch({ on }: { on: boolean }) {
  return <span className="kx-switch" data-on={on || undefined} aria-hidden />
}
