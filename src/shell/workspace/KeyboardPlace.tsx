import { useEffect } from 'react'
import { keepFocus } from '@/ui_kit/keepFocus'

export default function KeyboardPlace() {
  useEffect(keepFocus, [])
  return null
}
