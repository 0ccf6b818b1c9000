import { useEffect, useState } from 'react'
import { declareFace } from '@/core/api/face'
import { forgetReads } from '@/core/api/reads'
import { useCurrency } from '@/core/currency'
import { selectFigures } from '@/core/fieldEntry'
import { restoreKept } from '@/core/kept'
import { cleanPasted } from '@/core/pasted'
import type { Theme } from '@/core/shell'
import { readText, writeText } from '@/core/storage'
import { themeClass } from '@/core/theme'
import { tellWhoseSettings } from '@/core/whoseSettings'
import { showQuestions } from '@/ui_kit/askInDialog'
import { injectDesignCss } from '@/ui_kit/designCss'
import ToastHost from '@/ui_kit/ToastHost'
import { useBackButton } from './backButton'
import { mobileMoneyCurrency } from './format'
import { tellNative } from './native'
import { useTappedNotification } from './notifications/pushData'
import { SignedInPhone } from './root/SignedInPhone'
import { Cover } from './session/Cover'
import { MobileSignIn } from './session/MobileSignIn'
import { beginSession, PHONE_FACE, useDrawnSession, useIsSignedIn } from './session/phoneSession'
import { publishTheme } from './theme'
import './phone.css'

declareFace(PHONE_FACE)
injectDesignCss()
showQuestions()
selectFigures()
tellWhoseSettings()
cleanPasted()
restoreKept()

/** The root of the phone layout: inside the native shell, or with `?native=1`. */
export default function MobileNativeApp() {
  const isSignedIn = useIsSignedIn()
  const session = useDrawnSession()
  const [theme, setTheme] = useState<Theme>(() => (readText('kordyx_theme') === 'light' ? 'light' : 'dark'))
  const { currency, rate } = useCurrency()
  const notification = useTappedNotification()
  useBackButton()
  // Rows and sheets read these during the same render.
  publishTheme(theme)
  Object.assign(mobileMoneyCurrency, { code: currency, rate })

  useEffect(() => {
    tellNative('Keyboard', 'setAccessoryBarVisible', { isVisible: false })
    tellNative('Keyboard', 'setStyle', { style: 'DARK' })
  }, [])

  useEffect(() => {
    const isLight = theme === 'light'
    writeText('kordyx_theme', theme)
    tellNative('StatusBar', 'setStyle', { style: isLight ? 'LIGHT' : 'DARK' })
    tellNative('StatusBar', 'setBackgroundColor', { color: isLight ? '#F4F4F8' : '#0E0E16' })
    tellNative('StatusBar', 'setOverlaysWebView', { overlay: true })
  }, [theme])

  useEffect(() => {
    if (!session) void forgetReads()
  }, [session])

  return (
    <div className={themeClass(theme)}>
      {session && (
        <SignedInPhone
          key={session}
          session={session}
          theme={theme}
          setTheme={setTheme}
          notification={notification}
          isCovered={!isSignedIn}
        />
      )}
      {!isSignedIn && (
        <Cover>
          <MobileSignIn onSignedIn={beginSession} />
        </Cover>
      )}
      <ToastHost key={`notices ${session}`} />
    </div>
  )
}
