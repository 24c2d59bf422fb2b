import {
  ArrowLeft,
  ArrowRight,
  Bookmark,
  Calendar,
  Camera,
  Check,
  CircleHelp,
  CirclePlay,
  Clock,
  Download,
  ExternalLink,
  Gift,
  Globe,
  Heart,
  House,
  Info,
  Lightbulb,
  Mail,
  MapPin,
  MessageCircle,
  Phone,
  ShoppingCart,
  Star,
  ThumbsUp,
  type LucideIcon
} from '@lucide/vue'
import { h, render } from 'vue'
import { upload } from './requests.ts'

/** The drawings that can be put on a page. Books keep these names; the text "icon" + name says what each shows. */
export const ICONS: Record<string, LucideIcon> = {
  Star,
  Heart,
  ThumbsUp,
  Check,
  Info,
  Help: CircleHelp,
  Idea: Lightbulb,
  Bookmark,
  Back: ArrowLeft,
  Forward: ArrowRight,
  Home: House,
  Open: ExternalLink,
  Mail,
  Phone,
  Message: MessageCircle,
  Web: Globe,
  Place: MapPin,
  Calendar,
  Clock,
  Camera,
  Play: CirclePlay,
  Download,
  Cart: ShoppingCart,
  Gift
}

/** Some browsers draw a vector picture into a canvas at the size that it names. */
const SIZE = 512

/** Puts a drawing into the book as a picture, and gives its address. */
export function uploadIcon(name: string, colour: string): Promise<string> {
  const holder = document.createElement('div')
  render(h(ICONS[name], { color: colour, size: SIZE, strokeWidth: 1.75 }), holder)
  const drawing = new XMLSerializer().serializeToString(holder.firstElementChild!)
  render(null, holder)
  return upload(new File([drawing], 'icon.svg'))
}
