import { useEffect, useEffectEvent } from 'react'
import { nativePlatform } from '@/core/nativeShell'
import { onNative, tellNative } from './native'

let goBack: (() => boolean) | null = null

/** For a screen that has something to go back to: false when it has nothing. */
export function useGoBack(go: () => boolean) {
  const latest = useEffectEvent(go)
  useEffect(() => {
    goBack = () => latest()
    return () => {
      goBack = null
    }
  }, [])
}

/** Android's Back: from every screen that has nothing to go back to it leaves the application. */
export function useBackButton() {
  useEffect(() => {
    if (nativePlatform() !== 'android') return
    return onNative('App', 'backButton', () => {
      if (!goBack?.()) tellNative('App', 'minimizeApp')
    })
  }, [])
}
