/*
 * Builds the HTML of a toolbar as one string, without touching the page. BuildToolbarHtml joins
 * the pieces that its content asks for: the range list with its lock, the export list, and the
 * buttons for parameters and closing. Small helpers nest inside each other, from icon to button or
 * entry to dropdown. Each piece that can be clicked carries a data-role, and entries a data-value,
 * by which ToolbarElement reports a click. Equal content gives an equal string, which lets that
 * element skip a rewrite.
 */
import type { ToolbarRangeOption } from '@/dictionaries/time/ranges'

export type DropdownName = 'range' | 'export'

/** What a window's toolbar holds. The label of its range is written into it afterwards. */
export interface ToolbarContent {
  range?: { options: readonly ToolbarRangeOption[]; selected: string; isLocked: boolean }
  hasExport?: boolean
  open?: DropdownName
  hasParameters: boolean
  hasClose: boolean
}

/**
 * Replaces each sign by its character code, so < becomes &#60;. One pass covers the ampersand too,
 * and what it has written isn't escaped again.
 */
const EscapeMarkup = (text: string) =>
  text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

const icon = (shapes: string) => `<svg viewBox="0 0 24 24" aria-hidden="true">${shapes}</svg>`
const ARROW = icon('<path d="M7 10l5 5 5-5"/>')
const SLIDERS = icon('<path d="M4 8h9m4 0h3M4 16h3m4 0h9M13 5h4v6h-4zM7 13h4v6H7z"/>')
const CROSS = icon('<path d="M6 6l12 12M18 6L6 18"/>')

function padlock(isLocked: boolean) {
  const shackle = isLocked ? 'M8 11V7a4 4 0 0 1 8 0v4' : 'M16 11V7a4 4 0 0 1 8 0'
  return icon(`<rect x="5" y="11" width="14" height="10" rx="2"/><path d="${shackle}"/>`)
}

const button = (role: string, classes: string, title: string, content: string) =>
  `<button type="button" class="toolbar-btn ${classes}" data-role="${role}" title="${title}">${content}</button>`

/**
 * Escapes the value only. The content goes in as markup, so callers must escape any text within
 * it.
 */
const item = (role: string, value: string, content: string, isSelected = false) =>
  `<div class="toolbar-dropdown-item" role="option" aria-selected="${isSelected}" data-role="${role}" data-value="${EscapeMarkup(value)}">${content}</div>`

/**
 * Only an option with a StartDate gets the ×. It lies inside the entry but has a role and value of
 * its own; a click is given to the nearest element with a role, so the × removes the range without
 * choosing it.
 */
function rangeItem({ Value, Label, StartDate }: ToolbarRangeOption, selected: string) {
  const mark = StartDate
    ? `<span class="toolbar-range-item-remove" data-role="range-item-remove" data-value="${EscapeMarkup(Value)}" title="删除">×</span>`
    : '<span class="toolbar-range-item-prefix" aria-hidden="true"></span>'
  const label = `<span class="toolbar-range-item-label">${EscapeMarkup(Label)}</span>`
  return item('range-item', Value, mark + label, Value === selected)
}

const exportItems = () =>
  item('export-item', 'data', '导出数据') + item('export-item', 'image', '导出图形')

/** A dropdown has a list only while it is open. */
function dropdown(name: DropdownName, title: string, text: string, items?: string) {
  // An empty string of items counts as closed: no menu and no open class.
  const face = `<span class="toolbar-btn-text">${text}</span>${ARROW}`
  const toggle = button(`${name}-toggle`, `toolbar-${name}-btn`, title, face)
  const menu = items
    ? `<div class="toolbar-dropdown-menu" role="listbox" popover="manual">${items}</div>`
    : ''
  return `<div class="toolbar-dropdown${items ? ' open' : ''}" data-role="${name}-dropdown">${toggle}${menu}</div>`
}

function rangePieces({ range, open }: ToolbarContent): string {
  if (!range) return ''
  const { options, selected, isLocked } = range
  const items = open === 'range' ? options.map((each) => rangeItem(each, selected)) : []
  const [classes, title] = isLocked
    ? ['toolbar-lock-btn active', '解除锁定时间段']
    : ['toolbar-lock-btn', '锁定时间段']
  // The text stays empty because the label is written later; a new label then leaves the markup
  // equal, and an open list stays as it is.
  return (
    dropdown('range', '时间段选择', '', items.join('')) +
    button('range-lock', classes, title, padlock(isLocked))
  )
}

/**
 * Stands ahead of the dropdowns in the markup. Popovers are shown in document order and the later
 * one lies on top, so the list stays above its blocker.
 */
const BLOCKER =
  '<div class="toolbar-dropdown-blocker" data-role="dropdown-blocker" popover="manual"></div>'

/** The markup of a toolbar; empty for one without anything. */
export function BuildToolbarHtml(content: ToolbarContent): string {
  const { open, hasExport, hasParameters, hasClose } = content
  const pieces = [
    rangePieces(content),
    hasExport && dropdown('export', '导出', '导出', open === 'export' ? exportItems() : ''),
    hasParameters && button('index-param', 'index-param', '调整指标参数', SLIDERS),
    hasClose && button('index-close', 'index-close', '关闭指标窗口', CROSS),
  ].filter(Boolean)
  return pieces.length ? [open ? BLOCKER : '', ...pieces].join('') : ''
}
