/*
 * Keeps a switch in state and in storage; a stored value other than '1' reads as off.
 */
import { useState } from 'react'
import { readText, type StorageKey, writeText } from '@/core/storage'

export function useStoredFlag(key: StorageKey) {
  const [isOn, setOn] = useState(() => readText(key) === '1')
  function change(on: boolean) {
    writeText(key, on ? '1' : '0')
    setOn(on)
  }
  return [isOn, change] as const
}
