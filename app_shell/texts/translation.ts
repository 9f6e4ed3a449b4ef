import { createI18n } from 'vue-i18n'
import { chinese } from './chinese'

/**
 * What `$t` reads in every component. The screens speak Chinese in both locales; the control kit's own
 * texts replace groups of the same name.
 */
export function createTranslation(locale: string, kitTexts: object = {}) {
  const texts = { ...chinese, ...kitTexts }
  return createI18n({
    legacy: false,
    locale,
    messages: { zh: texts, en: texts },
    missingWarn: false,
    fallbackWarn: false,
  })
}
