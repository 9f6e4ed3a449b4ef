import type { ChartDrawing } from './chartDrawing'

/** The finished drawings of a chart, the oldest first; also those that cannot be shown at present. */
export class DrawPictureStore {
  private readonly byGuid = new Map<string, ChartDrawing>()

  get all(): ChartDrawing[] {
    return [...this.byGuid.values()]
  }
  get isEmpty(): boolean {
    return this.byGuid.size === 0
  }

  find(guid: string): ChartDrawing | undefined {
    return this.byGuid.get(guid)
  }
  SaveDrawData(drawing: ChartDrawing): void {
    this.byGuid.set(drawing.Guid, drawing)
  }
  DeleteDrawData(drawing: ChartDrawing): void {
    this.byGuid.delete(drawing.Guid)
  }
  Clear(isMeant: (drawing: ChartDrawing) => boolean): void {
    for (const drawing of this.all.filter(isMeant)) this.DeleteDrawData(drawing)
  }
}
