import { panelNamed } from '@/components/quotes/detail/panels'
import { Category } from '@/dictionaries/market/productClasses'
import { IsBJBond, IsDBond } from '@/dictionaries/market/recordTests'
import { ofCategory, type Subject } from './subject'

const screens = [
  { of: ofCategory(Category.InterbankBond), name: 'interbank-bond-quote' },
  { of: ({ security }: Subject) => IsDBond(security) || IsBJBond(security), name: 'd-bond-quote' },
] as const

/** Bonds have a screen of their own in the place of the charts and all around them. */
export function bondScreenOf(subject: Subject) {
  const screen = screens.find(({ of }) => of(subject))
  return screen && panelNamed(screen.name)
}
