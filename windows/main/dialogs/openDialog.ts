import { markRaw, shallowReactive, type Component } from 'vue'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { dialogs, type DialogName, type DialogProps } from './registry'

interface OpenDialog {
  dialog: Component
  props: object
}

/** The dialogs that are shown, the last one on top. */
export const openDialogs = shallowReactive(new Map<DialogName, OpenDialog>())

/** Shows a dialog; one that is open already takes the new properties. */
export async function openDialog<Name extends DialogName>(name: Name, props: DialogProps[Name]) {
  const load = dialogs[name]
  if (!load) return void showMessageBox({ message: '该功能正在建设中' })
  const { default: dialog } = await load()
  openDialogs.set(name, { dialog: markRaw(dialog), props })
}

export const closeDialog = (name: DialogName) => void openDialogs.delete(name)
