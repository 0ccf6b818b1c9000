import { createElement, type SVGProps } from 'react'

interface IconProps extends SVGProps<SVGSVGElement> {
  size?: number | string
}

const isNamed = (props: object) => Object.keys(props).some((name) => /^(aria-|role$|title$)/.test(name))

/**
 * What the build puts in the place of the package's icons (`scripts/inlineIcons.ts`). It draws the same, but the package
 * would put all parts of an icon together anew whenever its row is drawn.
 */
export function drawnIcon(strokes: [tag: string, attributes: object][]) {
  const picture = strokes.map(([tag, attributes], key) => createElement(tag, { key, ...attributes }))
  // biome-ignore lint/correctness/noComponentHookFactories: made once per icon
  return function Icon({ size = 24, color = 'currentColor', children, ...others }: IconProps) {
    const look = { width: size, height: size, viewBox: '0 0 24 24', fill: 'none', stroke: color, strokeWidth: 2 }
    const ends = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const
    const hidden = isNamed(others) ? {} : { 'aria-hidden': true }
    return createElement('svg', { ...look, ...ends, ...hidden, ...others }, picture, children)
  }
}
