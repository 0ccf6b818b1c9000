/*
 * Turns a list of key, label and icon tuples into the segment variant of `GlassTabBar`. The bar
 * counts in positions, so `value` becomes an index on the way in, and the index from `onSelect`
 * becomes a key again for `onChange`. The choice itself stays with the caller.
 */
import type { ComponentType } from 'react'
import { GlassTabBar } from './GlassTabBar'

type IconType = ComponentType<{ size?: number; strokeWidth?: number }>
export type SegOption<Key extends string> = readonly [key: Key, label: string, icon?: IconType | null]

interface Props<Key extends string> {
  options: readonly SegOption<Key>[]
  /** A key that no option has shows no choice as taken. */
  value: Key | null | undefined
  onChange: (key: Key) => void
  size?: 'sm'
  ariaLabel?: string
}

/**
 * Keys must differ: `findIndex` stops at the first match, and the bar uses them as React keys.
 * With keys a, b, c the value b gives index 1, and an unknown one gives -1, which hides the lens.
 */
export function GlassSeg<Key extends string>({ options, value, onChange, size, ariaLabel }: Props<Key>) {
  return (
    <GlassTabBar
      variant="segment"
      fit
      size={size}
      className="gtb-bare"
      ariaLabel={ariaLabel}
      activeIndex={options.findIndex(([key]) => key === value)}
      items={options.map(([key, label, Icon]) => ({
        key,
        label,
        icon: Icon ? <Icon size={size === 'sm' ? 13 : 15} strokeWidth={2} /> : undefined,
      }))}
      onSelect={(index) => {
        // An index without an option is dropped, so `onChange` gets only keys from the list.
        const option = options[index]
        if (option) onChange(option[0])
      }}
    />
  )
}
