import { reactive } from 'vue'

/** Where the user has left the settings: the dialog opens there again. */
export const lastOpened = reactive({
  page: 0,
  /** The category on the page of hot keys. */
  category: 0,
  foldedMenus: new Set<string>(),
  selectedFunction: '',
})
