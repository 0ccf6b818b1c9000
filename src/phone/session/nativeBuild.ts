import { callNative, IS_IOS_NATIVE } from '../native'

const MIN_NATIVE_BUILD = 5

/** Older builds of the iPhone app have neither the biometric plugin nor the widget's bridge. */
export const isRecentIosApp = async () =>
  IS_IOS_NATIVE && Number((await callNative('App', 'getInfo')).build) >= MIN_NATIVE_BUILD
