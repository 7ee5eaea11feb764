import PhotoSwipe, { type PhotoSwipeOptions } from 'photoswipe'
import 'photoswipe/style.css'
import { t } from '@/core/text/i18n'

const LIGHTBOX_DEFAULTS: PhotoSwipeOptions = { bgOpacity: 0.5, zoom: false, showHideAnimationType: 'none' }

/** Shows the pictures on the whole screen, until the customer closes it or `life` ends. */
export function openImageLightbox(
  images: HTMLImageElement[],
  { index = 0, life, onClose }: { index?: number; life: AbortSignal; onClose?: (index: number) => void },
) {
  const dataSource = images.map(({ src, alt, naturalWidth, naturalHeight }) => ({
    src,
    alt,
    width: naturalWidth,
    height: naturalHeight,
  }))
  const lightbox = new PhotoSwipe({
    ...LIGHTBOX_DEFAULTS,
    dataSource,
    index,
    closeTitle: t('Закрыть'),
    zoomTitle: t('Увеличить{#image}'),
    arrowPrevTitle: t('Влево'),
    arrowNextTitle: t('Вправо'),
    errorMsg: t('Не удалось загрузить изображение'),
  })

  // A picture that the page has not loaded yet has no size.
  lightbox.on('contentLoad', ({ content }) => {
    const entry = dataSource[content.index]
    if (entry.width && entry.height) return
    const probe = new Image()
    probe.onload = () => {
      Object.assign(entry, { width: probe.naturalWidth, height: probe.naturalHeight })
      if (entry.width && entry.height && !lightbox.isDestroying) lightbox.refreshSlideContent(content.index)
    }
    probe.src = entry.src
  })
  // Escape is meant for the picture, not for the dialog behind it.
  lightbox.on('keydown', ({ originalEvent }) => originalEvent.stopPropagation())
  lightbox.on('close', () => life.aborted || onClose?.(lightbox.currIndex))

  const destroy = () => lightbox.destroy()
  life.addEventListener('abort', destroy)
  lightbox.on('destroy', () => life.removeEventListener('abort', destroy))
  lightbox.init()
  lightbox.element?.setAttribute('aria-label', images[index].alt || t('Изображение {0}', [index + 1]))
}
