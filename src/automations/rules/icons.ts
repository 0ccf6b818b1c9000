/*
 * Maps every rule event and every action type to the Lucide icon that stands for it. Both maps are
 * full Records, so a key added to either union fails type checking until it gets an icon here.
 */
import {
  BadgeDollarSign,
  Bell,
  CircleCheck,
  CircleX,
  CreditCard,
  ListTodo,
  type LucideIcon,
  MapPin,
  MessageCircle,
  MessageSquareText,
  MessagesSquare,
  PackageCheck,
  Send,
  ShoppingBag,
  Truck,
  Undo2,
} from 'lucide-react'
import type { ActionType, RuleEvent } from '../rule'

export const EVENT_ICONS: Record<RuleEvent, LucideIcon> = {
  new: ShoppingBag,
  confirmed: CircleCheck,
  paid: BadgeDollarSign,
  in_transit: Truck,
  arrived: MapPin,
  delivered: PackageCheck,
  refused: CircleX,
  returned: Undo2,
  canceled: CircleX,
  reply: MessagesSquare,
}
export const ACTION_ICONS: Record<ActionType, LucideIcon> = {
  chat: MessageCircle,
  telegram: Send,
  push: Bell,
  task: ListTodo,
  ttn: Truck,
  pay: CreditCard,
  sms: MessageSquareText,
  cancel: CircleX,
}
