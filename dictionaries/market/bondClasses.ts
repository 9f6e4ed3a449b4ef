/** The classes of bonds, by their codes in the bond search: those priced by rates alone, and those with a credit risk. */
export const rateClasses = {
  GZ: '国债',
  GK: '国开',
  FGK: '非国开',
  DFZ: '地方债',
  NCD: 'NCD',
  QTLLZ: '其他利率债',
}

export const creditClasses = {
  DR: '短融',
  CDR: '超短融',
  ZP: '中票',
  QYZ: '企业债',
  FIZ: 'FI债',
  GSZ: '公司债',
  PPN: 'PPN',
  ABS: 'ABS',
  QTXYZ: '其他信用债',
}

export const bondClassNames: Partial<Record<string, string>> = { ...rateClasses, ...creditClasses }
