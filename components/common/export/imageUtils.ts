import { ifGetFilePathWhenExport, isWeb } from '@/app_shell/flags'
import { zuf } from '@/app_shell/zuf'
import { coverWithCopy } from './coverWithCopy'
import { download } from './download'
import './picture.css'
import { askForPath, fileNameOf, reportingFailure } from './saving'

export interface ImageTarget {
  path: string
  dataType: 'image/jpeg' | 'image/png'
}

/** Where to save a picture, and as what; nothing when the user cancels. */
export async function getImageSavePath(name = '图片'): Promise<ImageTarget | undefined> {
  if (!ifGetFilePathWhenExport) return { path: `${fileNameOf(name)}.png`, dataType: 'image/png' }
  const path = await askForPath(
    {
      title: '保存图片到文件',
      defaultPath: `${fileNameOf(name)}.jpeg`,
      filters: [{ name: 'Images', extensions: ['jpg', 'png', 'jpeg'] }],
    },
    (chosen) => (/\.(png|jpe?g)$/.test(chosen) ? chosen : `${chosen}.jpeg`),
  )
  if (!path) return undefined
  return { path, dataType: path.endsWith('.png') ? 'image/png' : 'image/jpeg' }
}

const nextFrame = () => new Promise(requestAnimationFrame)

/** Draws an element with all that it holds, canvases too. The renderer is loaded for the first picture. */
async function pictureOf(element: HTMLElement): Promise<HTMLCanvasElement> {
  const { toCanvas } = await import('html-to-image')
  // Panels let the page's colour through, where a JPEG would be black.
  const backgroundColor = getComputedStyle(element).getPropertyValue('--common-bg-color')
  const uncover = coverWithCopy(element)
  element.classList.add('pictured')
  // Charts whose position changes with that are drawn anew a frame after they have heard of it.
  for (let frame = 0; frame < 3; frame++) await nextFrame()
  return toCanvas(element, { backgroundColor, skipFonts: true }).finally(() => {
    element.classList.remove('pictured')
    uncover()
  })
}

/** Asks where to, and saves a picture of the element. Answers whether it did; a failure is shown to the user. */
export async function exportImage(element: HTMLElement, name?: string): Promise<boolean> {
  const target = await getImageSavePath(name)
  if (!target) return false
  return reportingFailure(async () => {
    const address = (await pictureOf(element)).toDataURL(target.dataType)
    if (isWeb) download(address, target.path)
    else await zuf.api.excel.exportImage(address, target.path)
  })
}
