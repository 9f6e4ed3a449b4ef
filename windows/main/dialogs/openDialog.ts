import { markRaw, shallowReactive, type Component } from 'vue'
import { keepKeysFor } from '@/components/common/dialogs/firstUse'
import { dialogs, type DialogName, type DialogProps } from './registry'

interface OpenDialog {
  dialog: Component
  props: object
}

/** The dialogs that are shown, the last one on top. */
export const openDialogs = shallowReactive(new Map<DialogName, OpenDialog>())

/** Shows a dialog; one that is open already takes the new properties. */
export async function openDialog<Name extends DialogName>(name: Name, props: DialogProps[Name]) {
  const code = dialogs[name]()
  const { default: dialog } = code instanceof Promise ? await keepKeysFor(code) : code
  openDialogs.set(name, { dialog: markRaw(dialog), props })
}

/** Answers whether the dialog was open. */
export const closeDialog = (name: DialogName) => openDialogs.delete(name)
