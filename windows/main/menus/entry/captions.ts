import { useRootStore } from '@/app_shell/store/root'
import type { Captioned } from '../model/menuTree'

/** The caption in the user's language; favourites of old have only the Chinese one. */
export function captionOf({ menuCnCaption, menuEnCaption }: Captioned) {
  const { language } = useRootStore().basic
  return (language !== 'zh' && menuEnCaption) || menuCnCaption
}
