import { useState } from 'react'
import { readText, type StorageKey, writeText } from '@/core/storage'

/** Off until it is switched on; the browser remembers. */
export function useKeptSwitch(key: StorageKey) {
  const [isOn, setOn] = useState(() => readText(key) === '1')
  function toggle() {
    writeText(key, isOn ? '0' : '1')
    setOn(!isOn)
  }
  return [isOn, toggle] as const
}
