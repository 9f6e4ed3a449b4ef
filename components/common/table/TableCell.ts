import { h, type FunctionalComponent, type VNodeChild } from 'vue'

/** Shows exactly what a board column's render function makes of a row. */
export const TableCell: FunctionalComponent<{
  data: unknown
  render: (
    element: typeof h,
    cell: { data: unknown; value?: string | number; field: unknown },
  ) => VNodeChild
  value?: string | number
  field: unknown
}> = ({ render, data, value, field }) => render(h, { data, value, field })
TableCell.props = ['data', 'render', 'value', 'field']
