/** A bar by its date and time, which stay when older bars are put in front of it. */
export interface BarAnchor {
  DateTime: { Date: number; Time?: number }
  /** How many bars further on the place is: for those beyond the ends, and for ticks of the same second. */
  Shift?: number
}

/** A point of a drawing. */
export interface DrawingValue extends BarAnchor {
  YValue: number
  /** The index of the point's bar; none while no bar of the drawing is loaded. */
  XValue?: number
  /** Bars from the drawing's first point, to find a point whose own bar is not loaded. */
  Distance?: number
}

export interface DrawingFont {
  Family?: string
  /** CSS pixels. */
  Size?: number
  Style?: string
  Weight?: string
}

/** How a drawing looks. Forms give their numbers as texts. */
export interface DrawingLook<Figure = number | string> {
  Text?: string
  LineColor?: string
  /** 1 thin, 3 medium, 5 thick. */
  LineWidth?: Figure
  /** 1 solid, 2 dashed, 3 dashed and dotted. */
  LineType?: Figure
  FontOption?: DrawingFont
}

/** A drawing as it is stored. */
export interface DrawPictureRecord extends DrawingLook<number> {
  ClassName: string
  /** The drawing's window; 0 is the main one. */
  FrameID: number
  Value: DrawingValue[]
  Guid?: string
  Symbol?: string
  Period?: number
  AreaColor?: string
  /** The drawing marks a trade: the screen gives it, and the user can neither move nor store it. */
  IsSale?: boolean
  Id?: string
  Type?: number
}
