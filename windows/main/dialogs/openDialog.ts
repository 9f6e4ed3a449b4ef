import { markRaw, shallowReactive, type Component } from 'vue'
import { CODE_IS_MISSING } from '@/app_shell/bootstrap/lateCode'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { keepKeysFor } from '@/components/common/dialogs/firstUse'
import { dialogs, type DialogName, type DialogProps } from './registry'

interface OpenDialog {
  dialog: Component
  props: object
}

/** The dialogs that are shown, the last one on top. */
export const openDialogs = shallowReactive(new Map<DialogName, OpenDialog>())

/** Shows a dialog; one that is open already takes the new properties. Fails where its code cannot be had. */
export async function showDialog<Name extends DialogName>(name: Name, props: DialogProps[Name]) {
  const code = dialogs[name]()
  const { default: dialog } = code instanceof Promise ? await keepKeysFor(code) : code
  openDialogs.set(name, { dialog: markRaw(dialog), props })
}

/** Does the same for somebody who wants to see the dialog, and is told of a failure. */
export async function openDialog<Name extends DialogName>(name: Name, props: DialogProps[Name]) {
  try {
    await showDialog(name, props)
  } catch (error) {
    showMessageBox({ message: CODE_IS_MISSING })
    throw error
  }
}

/** Answers whether the dialog was open. */
export const closeDialog = (name: DialogName) => openDialogs.delete(name)
